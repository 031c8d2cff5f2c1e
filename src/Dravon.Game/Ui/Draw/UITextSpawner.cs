/*
 * Lays out a text as glyph quads in one particle, which the base class ages, moves and draws along
 * with the others in a single mesh. Starting sets the font's material on the renderer before the
 * base supplies the mesh. Each late step then refreshes the HUD's camera and the view's scale, and
 * after that advances the particles.
 */
using System.Runtime.InteropServices;

namespace Dravon;

/// <summary>The numbers that float up from a hit: each a particle of glyphs from a bitmap font.</summary>
public sealed class UITextSpawner : UIMeshSpawner
{
    public UIFontStyle? FontStyle;

    protected override void OnStarted()
    {
        var renderer = Host.GetOrAdd<MeshRenderer>();
        renderer.CastShadows = false;
        renderer.SharedMaterial = FontStyle.Alive?.ReadyFont()?.FontMaterial;
        base.OnStarted();
    }

    protected override void OnLateStep()
    {
        // Comes first because it sets the scale by which UpdateSystem places and sizes the
        // particles.
        RegisterTextSpawner();
        UpdateSystem();
    }

    protected override void OnDestroyed()
    {
        HUDManager.Instance.Alive?.RegisterTextSpawner(null);
        base.OnDestroyed();
    }

    public void RegisterTextSpawner()
    {
        var hud = HUDManager.Instance;
        if (hud == null)
            return;

        hud.RegisterTextSpawner(this);
        ScreenSpaceCamera = hud.HudCamera.Alive?.Get<Camera>();
        SetOrthoScale();
    }

    /// <summary>Characters that the font lacks are left out.</summary>
    /// <param name="size">At 1 the font's whole sheet would be as wide as the view is high.</param>
    /// <returns>For <see cref="UIMeshSpawner.Remove"/>.</returns>
    public int SpawnText(
        ReadOnlySpan<char> text,
        Vector3 position,
        Vector3 direction,
        KeyCurve size,
        ColourBand top,
        ColourBand bottom,
        float lifeTime)
    {
        // Without a usable font the result is 0, as it is without a world camera. Particle numbers
        // start at 1, so passing 0 to Remove matches nothing.
        if (FontStyle.Alive?.ReadyFont() is not { FontInfo: { } info } font)
            return 0;

        var sheet = new Vector2(info.ScaleW, info.ScaleH);
        var particle = NewParticle();
        Span<Vector2> corners = stackalloc Vector2[4];
        Span<Vector2> uvs = stackalloc Vector2[4];
        var pen = 0f;
        foreach (var character in text)
        {
            if (!font.GetCharacterInformation(character, out var glyph))
                continue;

            var extent = new Vector2(glyph.W, glyph.H);
            // Both sides are divided by the sheet's width, which keeps the glyph's proportions. On
            // a sheet 256 wide, a glyph of 32 by 64 becomes 0.125 by 0.25, with its top at -0.125
            // so that it is centred on the line.
            UIQuad.Corners(corners, new Rect(new(pen, -extent.Y / 2 / sheet.X), extent / sheet.X));
            UIQuad.Corners(uvs, new Rect(new Vector2(glyph.UvX, glyph.UvY) / sheet, extent / sheet));
            particle.Shape.AddQuad(corners, uvs, Colour.White, area: null);
            pen += extent.X / sheet.X;
        }

        // The pen now holds the full width, known only after the last glyph; moving back by half
        // centres the text on its position.
        foreach (ref var vertex in CollectionsMarshal.AsSpan(particle.Shape.MeshVertices))
            vertex.X -= pen / 2;

        (particle.Position, particle.Direction, particle.LifeTime) = (position, direction, lifeTime);
        (particle.Size, particle.GradientTop, particle.GradientBottom) = (size, top, bottom);
        return AddParticle(particle);
    }
}
