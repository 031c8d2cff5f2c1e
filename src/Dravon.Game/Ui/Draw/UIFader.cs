namespace Dravon;

/// <summary>
/// Fades what is drawn on and below its object, and gives all their own alpha back when it is switched off.
/// </summary>
public sealed class UIFader : Script
{
    public enum Mode
    {
        /// <summary>Elements and the models shown among them, here and below.</summary>
        UI,

        /// <summary>The same on this object only.</summary>
        UISingle,

        /// <summary>Every mesh renderer here and below.</summary>
        MeshRenderer,
    }

    readonly EaseValue easeValue = new();

    // What is faded, each with the alpha it had.
    readonly Dictionary<UIBorder, float> borders = [];
    readonly Dictionary<UIShapedBorder, float> shapes = [];
    readonly Dictionary<UIImage, float> images = [];
    readonly Dictionary<UITextBlock, float> textBlocks = [];
    readonly Dictionary<UISystemText, float> systemTexts = [];
    readonly Dictionary<Renderer, float[]> meshRenderers = [];
    readonly List<UIModelFrame> models = [];

    [Authored] Mode mode;
    [Authored] float duration = 1;
    [Authored] float start;
    [Authored] float end = 1;
    [Authored] float delay;

    float timer;
    float alpha;
    Action? onComplete;
    bool onCompleteFired;

    protected override void OnStep()
    {
        if (delay > 0)
        {
            delay = MathF.Max(0, delay - Clock.Delta);
        }
        else
        {
            timer = MathF.Min(timer + Clock.Delta, duration);
            if (timer >= duration && !onCompleteFired)
            {
                onCompleteFired = true;
                onComplete?.Invoke();
            }
        }

        var next = CalculateAlpha();
        if (next == alpha)
            return;

        alpha = next;
        ApplyAlpha();
    }

    protected override void OnDisabled() => RestoreOriginalMaterialColours();

    /// <summary>Counts from the next refresh.</summary>
    public void SetMode(Mode newMode) => mode = newMode;

    /// <summary>Called at the end of this and every later fade, just before its last alpha is applied.</summary>
    public void OnComplete(Action? action) => onComplete = action;

    /// <param name="refresh">
    /// Collect anew, taking the present alphas for the true ones. To turn a running fade round, leave it off.
    /// </param>
    public void BeginFade(
        EasingFunctions.EaseType type, float start, float end, float duration, float delay, bool refresh)
    {
        if (refresh)
            RefreshElements();

        (this.start, this.end, this.duration, this.delay) = (start, end, duration, delay);
        timer = 0;
        onCompleteFired = false;
        easeValue.SetType(type);
        alpha = CalculateAlpha();
        ApplyAlpha();
    }

    /// <summary>Fades all in from nothing, or out to nothing, whatever fade is under way.</summary>
    public void Fade(
        bool show, float seconds, Action? done = null,
        EasingFunctions.EaseType ease = EasingFunctions.EaseType.CubicEaseOut, float delay = 0)
    {
        RestoreOriginalMaterialColours(); // or the alphas of that fade would be taken for the true ones
        OnComplete(done);
        BeginFade(ease, show ? 0 : 1, show ? 1 : 0, seconds, delay, refresh: true);
    }

    /// <summary>Where the fade would stand without its curve, and for how long it has run.</summary>
    public void GetFadePos(out float currFade, out float currTime)
    {
        currFade = duration == 0 ? 0 : start + (end - start) * float.Clamp(timer / duration, 0, 1);
        currTime = duration == 0 ? 0 : timer;
    }

    public bool IsFadingOut() => end <= 0;

    /// <summary>Stands at the end of a fade-out, without telling anyone.</summary>
    public void ClearFade()
    {
        (start, end, duration, timer, delay) = (1, 0, 1, 1, 0);
        onCompleteFired = true;
        onComplete = null;
    }

    public void RefreshElements()
    {
        Forget();
        if (mode == Mode.MeshRenderer)
        {
            RecordRenderers(Host);
            return;
        }

        foreach (var element in mode == Mode.UI ? Host.AllBelow<UIElement>() : Host.GetAll<UIElement>())
        {
            if (element is UIBorder border)
                borders[border] = border.VertexColour.A;
            else if (element is UIShapedBorder shape)
                shapes[shape] = shape.Colour.A;
            else if (element is UIImage image)
                images[image] = image.VertexColour.A;
            else if (element is UITextBlock block)
                textBlocks[block] = block.FontColour.A;
            else if (element is UISystemText text)
                systemTexts[text] = text.FontColour.A;
        }

        foreach (var scaler in mode == Mode.UI ? Host.AllBelow<UI3DScaler>() : Host.GetAll<UI3DScaler>())
            RecordRenderers(scaler.Host);
        if (mode == Mode.UI)
            models.AddRange(Host.AllBelow<UIModelFrame>());
    }

    public float CalculateAlpha() => duration > 0 ? easeValue.Calculate(timer, start, end - start, duration) : end;

    public void ApplyAlpha() => Apply(alpha);

    public void RestoreOriginalMaterialColours()
    {
        Apply(1);
        Forget();
    }

    public static Colour GetMaterialColour(Material material) =>
        ColourProperty(material) is { } property ? material.GetColour(property) : Colour.White;

    public static void SetMaterialColour(Material material, Colour colour)
    {
        if (ColourProperty(material) is { } property)
            material.Set(property, colour);
    }

    static string? ColourProperty(Material material)
    {
        if (material.Has(UIShaders.MainColour))
            return UIShaders.MainColour;
        return material.Has(UIShaders.TintColour) ? UIShaders.TintColour : null;
    }

    void RecordRenderers(SceneObject top)
    {
        foreach (var renderer in top.AllBelow<MeshRenderer>())
            meshRenderers.TryAdd(
                renderer, Array.ConvertAll(renderer.Materials, m => m == null ? 1 : GetMaterialColour(m).A));
    }

    void Apply(float factor)
    {
        foreach (var (border, own) in borders)
            border.Alive?.VertexColour = border.VertexColour with { A = own * factor };
        foreach (var (shape, own) in shapes)
            shape.Alive?.Colour = shape.Colour with { A = own * factor };
        foreach (var (image, own) in images)
            image.Alive?.VertexColour = image.VertexColour with { A = own * factor };
        foreach (var (block, own) in textBlocks)
            block.Alive?.FontColour = block.FontColour with { A = own * factor };
        foreach (var (text, own) in systemTexts)
            text.Alive?.FontColour = text.FontColour with { A = own * factor };
        foreach (var model in models)
            model.Alive?.Share = factor;

        foreach (var (renderer, own) in meshRenderers)
        {
            for (var i = 0; renderer != null && i < own.Length; i++)
            {
                if (renderer.MaterialAt(i).Alive is { } material)
                    SetMaterialColour(material, GetMaterialColour(material) with { A = own[i] * factor });
            }
        }
    }

    void Forget()
    {
        borders.Clear();
        shapes.Clear();
        images.Clear();
        textBlocks.Clear();
        systemTexts.Clear();
        meshRenderers.Clear();
        models.Clear();
    }
}
