using System.Runtime.InteropServices;
using HarfBuzzSharp;
using SkiaSharp;

namespace Dravon.Engine;

/// <summary>Takes the outlines and pictures of glyphs from the shaper, whose binding lacks the calls for it.</summary>
/// <remarks>
/// Skia could read them too, but on Linux it opens every font of the system before its first typeface, which can take
/// longer than all the rest of a start.
/// </remarks>
static unsafe partial class GlyphReader
{
    const string Library = "libHarfBuzzSharp";

    static readonly nint Callbacks = NewCallbacks();

    /// <returns>In the font's units, y upwards.</returns>
    public static SKPath Outline(Font font, ushort glyph)
    {
        using var builder = new SKPathBuilder();
        using var handle = new GCHandle<SKPathBuilder>(builder);
        hb_font_draw_glyph(font.Handle, glyph, Callbacks, GCHandle<SKPathBuilder>.ToIntPtr(handle));
        return builder.Detach();
    }

    /// <returns>Null if the glyph has none.</returns>
    public static SKImage? Picture(Font font, ushort glyph)
    {
        var blob = hb_ot_color_glyph_reference_png(font.Handle, glyph);
        var png = new ReadOnlySpan<byte>(hb_blob_get_data(blob, out var length), length);
        var picture = png.IsEmpty ? null : SKImage.FromEncodedData(png);
        hb_blob_destroy(blob);
        return picture;
    }

    /// <summary>400 is regular, 700 bold.</summary>
    public static float Weight(Font font) => hb_style_get_value(font.Handle, Tag.Parse("wght"));

    /// <summary>Makes its outlines thicker by a share of its size. They stay where they are.</summary>
    public static void Embolden(Font font, float share) => hb_font_set_synthetic_bold(font.Handle, share, share, 1);

    static nint NewCallbacks()
    {
        var callbacks = hb_draw_funcs_create();
        hb_draw_funcs_set_move_to_func(callbacks, &MoveTo, 0, 0);
        hb_draw_funcs_set_line_to_func(callbacks, &LineTo, 0, 0);
        hb_draw_funcs_set_quadratic_to_func(callbacks, &QuadTo, 0, 0);
        hb_draw_funcs_set_cubic_to_func(callbacks, &CubicTo, 0, 0);
        hb_draw_funcs_set_close_path_func(callbacks, &Close, 0, 0);
        return callbacks;
    }

    static SKPathBuilder Builder(nint handle) => GCHandle<SKPathBuilder>.FromIntPtr(handle).Target;

    [UnmanagedCallersOnly]
    static void MoveTo(nint callbacks, nint builder, nint state, float x, float y, nint data) =>
        Builder(builder).MoveTo(x, y);

    [UnmanagedCallersOnly]
    static void LineTo(nint callbacks, nint builder, nint state, float x, float y, nint data) =>
        Builder(builder).LineTo(x, y);

    [UnmanagedCallersOnly]
    static void QuadTo(nint callbacks, nint builder, nint state, float x1, float y1, float x, float y, nint data) =>
        Builder(builder).QuadTo(x1, y1, x, y);

    [UnmanagedCallersOnly]
    static void CubicTo(
        nint callbacks, nint builder, nint state,
        float x1, float y1, float x2, float y2, float x, float y, nint data) =>
        Builder(builder).CubicTo(x1, y1, x2, y2, x, y);

    [UnmanagedCallersOnly]
    static void Close(nint callbacks, nint builder, nint state, nint data) => Builder(builder).Close();

    [LibraryImport(Library)]
    private static partial nint hb_draw_funcs_create();

    [LibraryImport(Library)]
    private static partial void hb_draw_funcs_set_move_to_func(
        nint callbacks, delegate* unmanaged<nint, nint, nint, float, float, nint, void> call, nint data, nint free);

    [LibraryImport(Library)]
    private static partial void hb_draw_funcs_set_line_to_func(
        nint callbacks, delegate* unmanaged<nint, nint, nint, float, float, nint, void> call, nint data, nint free);

    [LibraryImport(Library)]
    private static partial void hb_draw_funcs_set_quadratic_to_func(
        nint callbacks, delegate* unmanaged<nint, nint, nint, float, float, float, float, nint, void> call,
        nint data, nint free);

    [LibraryImport(Library)]
    private static partial void hb_draw_funcs_set_cubic_to_func(
        nint callbacks,
        delegate* unmanaged<nint, nint, nint, float, float, float, float, float, float, nint, void> call,
        nint data, nint free);

    [LibraryImport(Library)]
    private static partial void hb_draw_funcs_set_close_path_func(
        nint callbacks, delegate* unmanaged<nint, nint, nint, nint, void> call, nint data, nint free);

    [LibraryImport(Library)]
    private static partial void hb_font_draw_glyph(nint font, uint glyph, nint callbacks, nint builder);

    [LibraryImport(Library)]
    private static partial void hb_font_set_synthetic_bold(nint font, float x, float y, int inPlace);

    [LibraryImport(Library)]
    private static partial float hb_style_get_value(nint font, uint tag);

    [LibraryImport(Library)]
    private static partial nint hb_ot_color_glyph_reference_png(nint font, uint glyph);

    [LibraryImport(Library)]
    private static partial byte* hb_blob_get_data(nint blob, out int length);

    [LibraryImport(Library)]
    private static partial void hb_blob_destroy(nint blob);
}
