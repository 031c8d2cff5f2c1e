/*
 * Keeps the alpha of the material's "_LerpColor" equal to LerpObj's local z scale. The colour is
 * read from the material at each enabling, starting with Initialalpha, and is written again only
 * when the scale differs from the alpha held in lerpCol.
 */
namespace Dravon;

/// <summary>Blends its material towards that material's second colour by another object's z scale.</summary>
public sealed class HUD_UseLerpObj : HUD_Driver
{
    static readonly int LerpColourID = Shader.Id("_LerpColor");

    public SceneObject? LerpObj;
    public float Initialalpha;

    Colour lerpCol = Colour.White;

    protected override void OnEnabled()
    {
        if (OwnMaterial.Alive is not { } material)
            return;

        lerpCol = material.GetColour(LerpColourID).WithAlpha(Initialalpha);
        material.Set(LerpColourID, lerpCol);
    }

    protected override void OnStep()
    {
        if (LerpObj == null || LerpObj.Transform.LocalScale.Z == lerpCol.A)
            return;

        lerpCol.A = LerpObj.Transform.LocalScale.Z;
        OwnMaterial.Alive?.Set(LerpColourID, lerpCol);
    }
}
