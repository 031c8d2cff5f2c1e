namespace Dravon;

/// <summary>Stretches an object that is one unit large over the nearest border above it.</summary>
[StepOrder(1000)]
public sealed class UIScaleObjectToBorder : Script
{
    protected override void OnStarted() => OnLateStep();

    protected override void OnLateStep()
    {
        var border = Host.Above<UIBorder>();
        if (border != null)
            Transform.LocalScale = border.RenderSize.ToVector().WithZ(0);
    }
}
