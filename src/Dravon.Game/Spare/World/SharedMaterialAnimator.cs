namespace Dravon;

/// <summary>Gives everything below it one material, whose tint follows curves over the object's own time.</summary>
public sealed class SharedMaterialAnimator : Script
{
    /// <summary>Factors on the material's tint; a missing curve leaves its channel alone.</summary>
    public KeyCurve? Red, Green, Blue, Alpha;

    ITimeModifier? timeMod;
    Material? tempMaterial;
    Colour initialTintColor = Colour.White;

    protected override void OnStarted()
    {
        var renderers = Host.AllBelow<Renderer>();
        if (renderers.Length == 0 || renderers[0].SharedMaterial.Alive is not { } original)
            return;

        timeMod = TimeModifier.GetTimeModifier(Host);
        tempMaterial = new Material(original);
        initialTintColor = tempMaterial.GetColour(MaterialProperties.TintColor);
        foreach (var renderer in renderers)
            renderer.SharedMaterial = tempMaterial;
        OnStep();
    }

    protected override void OnStep()
    {
        if (timeMod?.Time is not { } time)
            return;

        var factor = new Colour(Red?.At(time) ?? 1, Green?.At(time) ?? 1, Blue?.At(time) ?? 1, Alpha?.At(time) ?? 1);
        tempMaterial.Alive?.Set(MaterialProperties.TintColor, initialTintColor * factor);
    }

    protected override void OnDestroyed() => Destroy(tempMaterial);
}
