namespace Dravon;

/// <summary>Fades its material by its own z scale and by that of another object.</summary>
public sealed class HUD_UseZAlpha : HUD_Driver
{
    public Colour MainColor;
    public SceneObject? AlphaPapa;
    public bool OnlyParent;

    Colour mainFade;

    protected override void OnEnabled()
    {
        mainFade = MainColor.WithAlpha(Fold(AlphaPapa) * MainColor.A);
        OwnMaterial.Alive?.Set(TintID, mainFade);
    }

    protected override void OnStep()
    {
        var alpha = Fold(AlphaPapa) * (OnlyParent ? 1 : Transform.LocalScale.Z);
        if (alpha == mainFade.A)
            return;

        mainFade.A = alpha;
        OwnMaterial.Alive?.Set(TintID, mainFade);
    }
}
