namespace Dravon;

/// <summary>Moves a sheen over its material by its own z scale.</summary>
public sealed class HUD_UseZScroll : HUD_Driver
{
    static readonly int SheenColourID = Shader.Id("_SheenColor"), SheenScrollID = Shader.Id("_SheenScroll");

    public Colour SheenColor = Colour.Black;

    protected override void OnStarted() => OwnMaterial.Alive?.Set(SheenColourID, SheenColor);

    protected override void OnStep() => OwnMaterial.Alive?.Set(SheenScrollID, Transform.LocalScale.Z);
}
