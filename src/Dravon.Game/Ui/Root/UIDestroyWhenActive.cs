namespace Dravon;

/// <summary>Takes its element out of the tree after a time, which passes only while it is active.</summary>
public sealed class UIDestroyWhenActive : Script
{
    public float Delay { get; set; }

    protected override void OnStep()
    {
        Delay = MathF.Max(0, Delay - Clock.Delta);
        if (Delay > 0)
            return;

        var element = Get<UIElement>();
        element.Alive?.Parent.Alive?.DestroyChild(element);
    }
}
