namespace Dravon;

/// <summary>Pops its element in or out. On an object without an element it scales the children instead.</summary>
public sealed class UIScaler : Script
{
    const float MinScaleLimit = 0.0001f;

    /// <summary>The size from which a dialog pops in, and to which it pops out.</summary>
    const float PoppedOut = 0.7f;

    readonly EaseValue easeValue = new();
    readonly Dictionary<Transform, Vector3> initialScaleMap = [];
    float start;
    float end = 1;
    float delay;
    float duration = 1;
    float timer;
    float scale;
    UIElement? element;
    Action? onComplete;
    bool onCompleteFired;

    public bool IsScalingOut() => end <= PoppedOut;

    public void BeginScaleIn(float duration, float delay = 0) =>
        BeginScale(EasingFunctions.EaseType.BackEaseOut, PoppedOut, 1, duration, delay, refresh: true);

    public void BeginScaleOut(float duration, float delay = 0) =>
        BeginScale(EasingFunctions.EaseType.BackEaseIn, 1, PoppedOut, duration, delay, refresh: true);

    /// <param name="refresh">Takes the children's present scales for full size. Not when turning back.</param>
    public void BeginScale(
        EasingFunctions.EaseType type, float start, float end, float duration, float delay, bool refresh)
    {
        (this.start, this.end, this.duration, this.delay) = (start, end, duration, delay);
        timer = 0;
        onCompleteFired = false;
        easeValue.SetType(type);
        element = Get<UIElement>();
        if (refresh)
        {
            initialScaleMap.Clear();
            foreach (var child in Transform.Children())
                initialScaleMap[child] = child.LocalScale;
        }

        scale = CalculateScale();
        ApplyScale();
    }

    /// <summary>Sets what is called at the end of this and every later run.</summary>
    public void OnComplete(Action? action) => onComplete = action;

    /// <summary>Where the run stands, as if it were not eased.</summary>
    public void GetScalePos(out float currScale, out float currTime) =>
        (currScale, currTime) = duration == 0 ? (0, 0) : (Maths.Lerp(start, end, timer / duration), timer);

    public float CalculateScale() =>
        MathF.Max(MinScaleLimit, timer >= duration ? end : easeValue.Calculate(timer, start, end - start, duration));

    public void ApplyScale()
    {
        if (element != null)
        {
            element.Scale = new(scale);
            return;
        }

        foreach (var (child, initialScale) in initialScaleMap)
            child.Alive?.LocalScale = initialScale * scale;
    }

    protected override void OnCreated() => element = Get<UIElement>();

    protected override void OnStep()
    {
        scale = CalculateScale();
        ApplyScale();
        if (delay > 0)
        {
            delay = MathF.Max(0, delay - Clock.Delta);
            return;
        }

        timer = MathF.Min(timer + Clock.Delta, duration);
        if (timer < duration || onCompleteFired)
            return;

        onCompleteFired = true;
        scale = CalculateScale();
        ApplyScale();
        initialScaleMap.Clear();
        onComplete?.Invoke();
    }
}
