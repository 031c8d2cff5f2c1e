/*
 * Draws one string from a texture that belongs to the element. Property changes reach handlers
 * registered once for the type, which ask for a new layout or recolour the material. Measure and
 * arrange both call ScheduleJob, which lays the text out for a width and leaves its metrics in
 * image. BuildMesh then places one quad by these metrics and has the job rendered into the
 * texture, so a layout pass must come before it. CleanupMesh drops texture, job and metrics
 * together when the element is disabled, destroyed or given another scheme, and the next layout
 * makes them again.
 */
using System.Diagnostics.CodeAnalysis;
using static Dravon.UITextBlock;

namespace Dravon;

/// <summary>
/// A text of any script, rendered whole into a texture of its own. It obeys no markup: the place for names and chat.
/// </summary>
public sealed class UISystemText : UIElement
{
    const InvalidateFlags Relayout = InvalidateFlags.Measure | InvalidateFlags.Render | InvalidateFlags.Mesh;
    const float LargestSide = 2048;
    const int TallestText = 8192;

    readonly UIDrawing drawing;
    /// <summary>
    /// Kept in a field so that OnDestroyed removes the same delegate that OnCreated added; a second
    /// lambda would not compare equal.
    /// </summary>
    readonly EventSet.EventDelegate fontChangedDelegate;
    string text = "";
    Texture? texture;

    /// <summary>The text's image, and the texture around it, in texels.</summary>
    UIFont.GlyphMetrics image;

    /// <summary>Pixels on screen for each texel.</summary>
    float calculatedScale = 1;

    /// <summary>
    /// The default is static and would otherwise outlive a reset of the game loop.
    /// </summary>
    static UISystemText() => GameLoop.OnReset(() => DefaultFontScheme = FontSchemeType.LightMono);

    public UISystemText()
    {
        drawing = new(this);
        fontChangedDelegate = (_, _) => OnFontChanged();
    }

    /// <summary>Gets the key and its message, and answers what to show.</summary>
    public event Func<string, string, string>? OnFormatTextEvent;

    public static FontSchemeType DefaultFontScheme { get; set; } = FontSchemeType.LightMono;

    [AllowNull]
    public string Text
    {
        get => text;
        set
        {
            value ??= "";
            // Validation may replace the string, so it runs before Set and the validated text is
            // what gets stored.
            UIFont.ValidateString(ref value);
            Set(ref text, value);
        }
    }

    /// <summary>
    /// Its message is written into <see cref="Text"/> when it is set and whenever the element is enabled.
    /// </summary>
    [RefersTo(NameKind.TextKey)]
    public string? TextManagerMessage { get; set => Set(ref field, value); } = "";

    public TextHorizontalAlignmentType TextHorizontalAlignment { get; set => Set(ref field, value); }

    public TextVerticalAlignmentType TextVerticalAlignment { get; set => Set(ref field, value); }

    public bool SingleLine { get; set => Set(ref field, value); }

    /// <summary>For a single line only.</summary>
    public ScaleToFitType ScaleToFit { get; set => Set(ref field, value); }

    /// <summary>A factor on the rendered picture. The measured height does not know of it.</summary>
    public float FontSize { get; set => Set(ref field, value); } = 1;

    public Colour FontColour { get; set => Set(ref field, value); } = Colour.White;

    /// <summary>Outline and shadow.</summary>
    public Colour FontSecondaryColour { get; set => Set(ref field, value); } = Colour.Black;

    public UISystemFontStyle? FontStyle { get; set => Set(ref field, value); }

    /// <summary>The mono schemes render one channel, the others keep the colours of emoji.</summary>
    public FontSchemeType FontScheme { get; set => Set(ref field, value); }

    public bool CastShadows { get; set => Set(ref field, value); }

    public bool ReceiveShadows { get; set => Set(ref field, value); }

    public FontSchemeType ResolvedFontScheme => FontScheme == FontSchemeType.Default ? DefaultFontScheme : FontScheme;

    public override bool HasMesh => true;

    /// <summary>
    /// Decides the texture's format, the job's options and the material in InitMesh, so these three
    /// must change together.
    /// </summary>
    bool IsAlphaOnly => ResolvedFontScheme is FontSchemeType.LightMono or FontSchemeType.DarkMono;

    protected override void OnCreated()
    {
        base.OnCreated();
        RegisterPropertyChangedSubscribers();
        // A substitution swaps the font inside the style while FontStyle keeps its value, so no
        // property subscriber would notice it.
        EventManager.AddListener(UISystemFontStyle.SystemFontChanged, fontChangedDelegate);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // OnDisabled releases the mesh components without doing it at once, so a release may still
        // be pending when the element comes back.
        UIManager.CancelMeshComponentDestruction(this);
        UpdateTextFromManager();
        // Disabling dropped the texture and the metrics, so even an unchanged text must be laid
        // out again.
        Invalidate(Relayout);
    }

    protected override void OnDisabled()
    {
        CleanupMesh();
        base.OnDisabled();
    }

    protected override void OnDestroyed()
    {
        EventManager.RemoveListener(UISystemFontStyle.SystemFontChanged, fontChangedDelegate);
        CleanupMesh();
        base.OnDestroyed();
    }

    static void RegisterPropertyChangedSubscribers()
    {
        // The subscriptions belong to the type and get the element as an argument; a second
        // registration would run each handler twice.
        if (!FirstRegistration(PropertyChangedSubscriberFlags.UISystemText))
            return;

        string[] reshaping =
        [
            nameof(Text), nameof(SingleLine), nameof(ScaleToFit), nameof(TextHorizontalAlignment),
            nameof(TextVerticalAlignment), nameof(FontSize),
        ];
        Subscribe<UISystemText>(reshaping, Relayout);

        Subscribe<UISystemText>(nameof(TextManagerMessage), element => element.UpdateTextFromManager());
        Subscribe<UISystemText>(nameof(FontColour), element => element.OnFontColorChanged());
        Subscribe<UISystemText>(nameof(FontSecondaryColour), element => element.OnFontColorChanged());
        Subscribe<UISystemText>(nameof(FontStyle), element => element.OnFontChanged());
        Subscribe<UISystemText>(nameof(FontScheme), element => element.OnFontSchemeChanged());
        Subscribe<UISystemText>(nameof(CastShadows), element => element.OnCastShadowsChanged(element.CastShadows));
        Subscribe<UISystemText>(
            nameof(ReceiveShadows), element => element.OnReceiveShadowsChanged(element.ReceiveShadows));
    }

    public void UpdateTextFromManager()
    {
        // Without a key, or with an empty message, Text stays as it is. A format handler that
        // answers null leaves the plain message.
        if (string.IsNullOrEmpty(TextManagerMessage)
            || TextManager.Msg(TextManagerMessage) is not { Length: > 0 } message)
            return;

        UIFont.ValidateString(ref message);
        Text = OnFormatTextEvent?.Invoke(TextManagerMessage, message) ?? message;
    }

    protected override Size MeasureOverride(Size constraint)
    {
        if (!ScheduleJob(constraint.Width))
            return Size.Zero;

        if (!SingleLine || ScaleToFit == ScaleToFitType.None)
        {
            // With a FontSize of 1.5, an image of 200 by 40 asks for 300 by 40 and is drawn at 300
            // by 60. A FontSize of zero or less draws at scale 1.
            calculatedScale = FontSize > 0 ? FontSize : 1;
            return new(image.GlyphWidth * FontSize, image.GlyphHeight);
        }

        // The tighter side decides: an image of 400 by 40 in a room of 300 by 50 gives min(0.75,
        // 1.25) = 0.75, so 300 by 30 if ScaleToFit wants it. The cap keeps an infinite constraint
        // castable, and the Max avoids dividing by zero for an empty image.
        var factor = MathF.Min(
            (int)MathF.Min(LargestSide, constraint.Width) / (float)int.Max(1, image.GlyphWidth),
            (int)MathF.Min(LargestSide, constraint.Height) / (float)int.Max(1, image.GlyphHeight));
        calculatedScale = TextPlacement.Wants(ScaleToFit, factor) ? factor : 1;
        return TextSize();
    }

    protected override Size ArrangeOverride(Size finalSize)
    {
        // Laid out again because the final width may differ from the measured constraint, and
        // lines break by width. The scale remains the one that measuring chose.
        if (!ScheduleJob(finalSize.Width))
            return Size.Zero;

        InvalidateMesh();
        return this.TakeRoom(finalSize, TextSize());
    }

    protected override void BuildMesh(UIClipper.ClipStatus clipStatus)
    {
        // The mesh is emptied but kept. Returning here also skips ProcessJob, so a text that is
        // not shown is not rendered.
        if (texture == null || image.GlyphWidth == 0 || !drawing.IsShown(clipStatus))
        {
            drawing.SharedMesh.Alive?.Clear();
            return;
        }

        var box = UIQuad.BoxOf(this);
        var textSize = TextSize();
        var place = new Rect(
            box.X + (box.Width - textSize.Width) * TextPlacement.ShareBefore(TextHorizontalAlignment),
            box.Y + (box.Height - textSize.Height) * TextPlacement.ShareAbove(TextVerticalAlignment),
            textSize.Width,
            textSize.Height);

        // A rendered text has its top row where a picture has its bottom row.
        var uvs = new Rect(
            0, 1, (float)image.GlyphWidth / image.TextureWidth, -(float)image.GlyphHeight / image.TextureHeight);
        // The vertices are white because the material carries the text's colours.
        UIMeshBuffer.WriteBox(InitMesh(), this, clipStatus, place, uvs, Colour.White);
        UIFont.ProcessJob(texture);
    }

    Size TextSize() => new(image.GlyphWidth * calculatedScale, image.GlyphHeight * calculatedScale);

    /// <returns>False without a font.</returns>
    bool ScheduleJob(float width)
    {
        if (FontStyle == null || FontStyle.Font is not { } font)
            return false;

        if (font.FontMaterial == null)
            font.Init();
        // Outside the active hierarchy the text is only measured, and the job runs with a null
        // texture. The format is fixed here, which is why a change of scheme must drop the
        // texture.
        if (texture == null && ReadFlag(CoreFlags.ActiveInHierarchy))
            texture = new Texture(1, 1, IsAlphaOnly ? PixelFormat.Alpha8 : PixelFormat.Rgba32) { Wrap = Wrap.Clamp };

        // Lines break in texels. The little extra keeps a text that is given the width it asked for from breaking anew.
        var texels = (int)MathF.Min(LargestSide, MathF.Min(LargestSide, width) / (FontSize > 0 ? FontSize : 1) + 0.01f);
        // The cast relies on both enums having the same values below Justify; Justify and anything
        // after it become Left.
        var alignment = TextHorizontalAlignment < TextHorizontalAlignmentType.Justify
            ? (UIFont.Alignment)TextHorizontalAlignment
            : UIFont.Alignment.Left;
        var dark = ResolvedFontScheme is FontSchemeType.DarkMono or FontSchemeType.DarkColour;
        UIFont.ScheduleJob(
            text, FontStyle, new(alignment, IsAlphaOnly, dark, !SingleLine, false, texels, TallestText), texture);
        image = UIFont.GetGlyphMetrics(texture);
        // A job without a texture has nothing to render into, so it goes as soon as its metrics
        // are read.
        if (texture == null)
            UIFont.RemoveJob(null);
        return true;
    }

    Mesh InitMesh()
    {
        var mesh = drawing.Obtain(UIDrawing.OwnMaterial, CastShadows, ReceiveShadows);
        // A material is kept until it is released, so the choice below is made only for a new one.
        if (drawing.SharedMaterial != null)
            return mesh;

        // Mono text takes the font's own material. Coloured text, or a font whose material is not
        // alive, takes the basic text shader.
        if (IsAlphaOnly && (FontStyle.Alive?.Font?.FontMaterial).Alive is { } material)
            drawing.Use(material, UIDrawing.OwnMaterial, FontColour, texture).Name = FontStyle!.Font!.Name;
        else if (Shader.Named(UIShaders.TextBasic).Alive is { } shader)
            drawing.Use(shader, UIDrawing.OwnMaterial, FontColour).MainTexture = texture;
        // Only the main colour was passed above; this also sets that of outline and shadow.
        OnFontColorChanged();
        return mesh;
    }

    void CleanupMesh()
    {
        drawing.CleanUp(releaseComponents: true, immediate: false);
        // The job goes before the texture it renders into. Null is skipped because it stands for
        // the job that only measures.
        if (texture != null)
            UIFont.RemoveJob(texture);
        Destroy(texture);
        texture = null;
        // A width of zero makes BuildMesh draw nothing until the next layout.
        image = default;
    }

    void OnFontChanged()
    {
        // The material may come from the old font, and InitMesh would go on using it.
        drawing.ReleaseMaterial();
        Invalidate(Relayout | InvalidateFlags.Arrange);
    }

    /// <summary>The scheme decides how many channels the texture has.</summary>
    void OnFontSchemeChanged()
    {
        CleanupMesh();
        Invalidate(Relayout);
    }

    void OnFontColorChanged()
    {
        // Without a material nothing is lost: InitMesh applies the present colours when it makes
        // one.
        if (drawing.SharedMaterial.Alive is not { } material)
            return;

        // The tint property takes a halved colour and the main one a full colour, so the shader's
        // properties decide which is set.
        if (material.Has(UIShaders.TintColour))
            material.Set(UIShaders.TintColour, UIShaders.Halved(FontColour));
        else
            material.Set(UIShaders.MainColour, FontColour);
        material.Set(UIShaders.ShadowColour, UIShaders.Halved(FontSecondaryColour));
    }
}
