using System.Diagnostics.CodeAnalysis;
using System.Text;

namespace Dravon;

/// <summary>A text in the UI, given directly or by its key, with colour tags and inline pictures.</summary>
/// <remarks>
/// Texts that players wrote belong in a <see cref="UISystemText"/>: here their markup would be obeyed.
/// </remarks>
public partial class UITextBlock : UIElement
{
    public enum TextHorizontalAlignmentType
    {
        Left,
        Center,
        Right,
        Justify,

        /// <summary>Centred, but at the left in the Asian languages.</summary>
        CenterAsianLeft,
    }

    public enum TextVerticalAlignmentType
    {
        Top,
        Center,
        Bottom,
    }

    public enum TextOrientationType
    {
        Normal,

        /// <summary>Read from top to bottom.</summary>
        Right,

        /// <summary>Read from bottom to top.</summary>
        Left,
        UpsideDown,
    }

    public enum ScaleToFitType
    {
        None,
        Down,
        Up,
        Both,
    }

    public enum FontSchemeType
    {
        Default,
        LightMono,
        DarkMono,
        LightColour,
        DarkColour,
    }

    public enum DecomposeMethodType
    {
        None,

        /// <summary>A copy of the block is drawn beside it, with an image for each inline picture.</summary>
        Native,

        /// <summary>Runs of text and the elements of the <see cref="TokenHandler"/> are drawn in its place.</summary>
        Callback,
    }

    const InvalidateFlags Relayout = InvalidateFlags.Measure | InvalidateFlags.Render | InvalidateFlags.Mesh;
    const int MostRightToLeftRuns = 1000, LongestNumber = 32;

    static readonly HashSet<UITextBlock> EnabledBlocks = [];
    static bool listening;

    readonly UIDrawing drawing;

    /// <summary>Null while a running number is shown that nobody has asked for as a text.</summary>
    string? text = "";

    /// <summary>The text localised, and shaped if it runs from right to left.</summary>
    string convertedText = "";

    /// <summary>The running number that is shown instead, if it has any digits.</summary>
    char[] number = [];

    int digits;

    static UITextBlock() => GameLoop.OnReset(() =>
    {
        EnabledBlocks.Clear();
        listening = false;
        DefaultFontScheme = FontSchemeType.LightMono;
    });

    public UITextBlock() => drawing = new(this);

    /// <summary>Gets the key and its message, and answers what to show. Not called for <see cref="Text"/>.</summary>
    public event Func<string, string, string>? OnFormatTextEvent;

    public static FontSchemeType DefaultFontScheme { get; set; } = FontSchemeType.LightMono;

    /// <summary>Shown only while there is no <see cref="TextManagerMessage"/>, or no language is loaded.</summary>
    [AllowNull]
    public string Text
    {
        get => text ??= Shown.ToString();
        set
        {
            value ??= "";
            if (value == text)
                return;

            UIFont.ValidateString(ref value);
            Set(ref text, value);
        }
    }

    [RefersTo(NameKind.TextKey)]
    public string? TextManagerMessage { get; set => Set(ref field, value); } = "";

    public bool SingleLine { get; set => Set(ref field, value); }

    public ScaleToFitType ScaleToFit { get; set => Set(ref field, value); }

    /// <summary>Lines are as high as their glyphs, not as the font says.</summary>
    public bool VerticalPack { get; set => Set(ref field, value); }

    public float VerticalPackSpacing { get; set => Set(ref field, value); }

    public TextHorizontalAlignmentType TextHorizontalAlignment { get; set => Set(ref field, value); }

    public TextVerticalAlignmentType TextVerticalAlignment { get; set => Set(ref field, value); }

    public TextOrientationType TextOrientation { get; set => Set(ref field, value); }

    public Colour FontColour { get; set => Set(ref field, value); } = Colour.White;

    /// <summary>The outline; the shadow in a material that has no outline.</summary>
    public Colour FontSecondaryColour { get; set => Set(ref field, value); } = Colour.Black;

    /// <summary>The shadow below an outline.</summary>
    public Colour FontTertiaryColour { get; set => Set(ref field, value); } = new(0, 0, 0, 0.5f);

    public UIFontStyle? FontStyle { get; set => Set(ref field, value); }

    /// <summary>Gives a thin outline to a font that has none of its own.</summary>
    public bool MaterialOutline { get; set => Set(ref field, value); }

    public FontSchemeType FontScheme { get; set => Set(ref field, value); }

    public float FontScale { get; set => Set(ref field, value); } = 1;

    public UIFont.FontSpacing FontSpacing { get; set => Set(ref field, value); }

    public DecomposeMethodType DecomposeMethod { get; set => Set(ref field, value); }

    public bool CastShadows { get; set => Set(ref field, value); }

    public bool ReceiveShadows { get; set => Set(ref field, value); }

    public int BatchingGroup { get; set => Set(ref field, value); }

    public Material? OverrideMaterial { get; set => Set(ref field, value); }

    public FontSchemeType ResolvedFontScheme => FontScheme == FontSchemeType.Default ? DefaultFontScheme : FontScheme;

    /// <summary>The text as it is shown, markup included.</summary>
    public string ConvertedText => digits > 0 ? Text : convertedText;

    public override bool HasMesh => true;

    /// <summary>What is laid out and drawn.</summary>
    ReadOnlySpan<char> Shown => digits > 0 ? number.AsSpan(0, digits) : convertedText;

    protected override void OnCreated()
    {
        base.OnCreated();
        RegisterPropertyChangedSubscribers();
        if (!listening)
            EventManager.AddListener(UIFontManager.FontChanged, (_, _) => FontChanged());
        listening = true;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        UIManager.CancelMeshComponentDestruction(this);
        EnabledBlocks.Add(this);
        inDecompose = false;

        // The language may have changed while the block was away.
        var before = ConvertedText;
        UpdateTextFromManager();
        if (convertedText != before)
            DestroyDecomposition();
        ShowDecomposition();
        Invalidate(Relayout);
    }

    protected override void OnDisabled()
    {
        EnabledBlocks.Remove(this);
        ShowDecomposition();
        CleanUp(releaseComponents: true, immediate: false);
        base.OnDisabled();
    }

    static void RegisterPropertyChangedSubscribers()
    {
        if (!FirstRegistration(PropertyChangedSubscriberFlags.UITextBlock))
            return;

        Subscribe<UITextBlock>(
            [nameof(Text), nameof(TextManagerMessage), nameof(DecomposeMethod)],
            block => block.OnTextChanged());

        string[] reshaping =
        [
            nameof(SingleLine), nameof(ScaleToFit), nameof(VerticalPack), nameof(VerticalPackSpacing),
            nameof(TextHorizontalAlignment), nameof(TextVerticalAlignment), nameof(TextOrientation), nameof(FontStyle),
            nameof(FontScale), nameof(FontSpacing),
        ];
        Subscribe<UITextBlock>(reshaping, block => block.OnShapeChanged());

        Subscribe<UITextBlock>(
            [nameof(MaterialOutline), nameof(FontColour), nameof(FontSecondaryColour), nameof(FontTertiaryColour)],
            block => block.OnMaterialPropertyChanged());

        Subscribe<UITextBlock>(nameof(MaterialOutline), InvalidateFlags.Mesh);
        Subscribe<UITextBlock>(nameof(FontStyle), block => block.UpdateTextFromManager());
        Subscribe<UITextBlock>(nameof(FontStyle), block => block.OnFontChanged());
        Subscribe<UITextBlock>(nameof(CastShadows), block => block.OnCastShadowsChanged(block.CastShadows));
        Subscribe<UITextBlock>(nameof(ReceiveShadows), block => block.OnReceiveShadowsChanged(block.ReceiveShadows));
        Subscribe<UITextBlock>(nameof(BatchingGroup), block => block.OnBatchingGroupChanged());
        Subscribe<UITextBlock>(nameof(OverrideMaterial), block => block.OnOverrideMaterialChanged());
        Subscribe<UITextBlock>(nameof(Visibility), block => block.ShowDecomposition());
    }

    /// <summary>For a number that runs in play: none of its values becomes a text.</summary>
    public void ShowNumber(long value)
    {
        if (number.Length == 0)
            number = new char[LongestNumber];
        value.TryFormat(number, out digits, LanguageManager.NumberFormat, LanguageManager.GameCulture);
        text = null;
        OnShapeChanged();
    }

    /// <summary>Reads the localisation again. Otherwise only enabling and a new text or key do.</summary>
    public void UpdateTextFromManager()
    {
        var source = string.IsNullOrEmpty(TextManagerMessage) ? Text : GetTextFromManager();
        digits = 0;
        UIFont.ValidateString(ref source);
        var shape = FontStyle.Alive?.Font is { Type: UIFont.FontType.System } && RightToLeft.AppearsIn(source);
        convertedText = shape && !alreadyShaped ? ShapeAroundTags(source) : source;
    }

    public string GetTextFromManager()
    {
        if (string.IsNullOrEmpty(TextManagerMessage))
            return "";
        if (TextManager.LocalisedMessages is not { Count: > 0 })
            return Text;

        var message = TextManager.Msg(TextManagerMessage);
        if (string.IsNullOrEmpty(message))
            return TextManagerMessage;

        UIFont.ValidateString(ref message);
        return OnFormatTextEvent?.Invoke(TextManagerMessage, message) ?? message;
    }

    public void OnTextChanged()
    {
        UpdateTextFromManager();
        OnShapeChanged();
    }

    public void OnFontSchemeChanged() => Invalidate(Relayout);

    void OnShapeChanged()
    {
        DestroyDecomposition();
        Invalidate(Relayout);
    }

    /// <summary>
    /// The glyph atlas was wiped, or a style has another font. Both may happen in the middle of a root's update.
    /// </summary>
    static void FontChanged()
    {
        foreach (var block in EnabledBlocks.ToArray())
        {
            if (block == null || block.FontStyle.Alive?.Font is not { Type: not UIFont.FontType.Bitmap })
                continue;

            block.OnFontChanged();
            block.Invalidate(Relayout | InvalidateFlags.Arrange);
            block.RedrawBeforeNextPicture();
        }
    }

    private protected virtual void RedrawBeforeNextPicture() => Root.Alive?.UpdateAgainBeforeDrawing();

    static string ShapeAroundTags(string source)
    {
        var shaped = new StringBuilder(source.Length);
        for (int at = 0, runs = 0; at < source.Length && runs < MostRightToLeftRuns; runs++)
        {
            var rest = source.AsSpan(at);
            int length;
            if (rest[0] == '<')
            {
                var tag = rest is [_, '#' or WideHash or '/', ..];
                length = !tag ? 1 : rest.Contains('>') ? rest.IndexOf('>') + 1 : rest.Length;
                shaped.Append(rest[..length]);
            }
            else
            {
                var stop = rest[1..].IndexOfAny('<', '>');
                length = stop < 0 ? rest.Length : stop + 1;
                shaped.Append(UIFont.ArabicShaping(rest[..length].ToString()));
            }

            at += length;
        }

        return shaped.ToString();
    }
}
