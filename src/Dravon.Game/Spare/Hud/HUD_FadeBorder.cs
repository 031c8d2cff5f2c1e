namespace Dravon;

/// <summary>Lets an animation fade the frame on its object.</summary>
public sealed class HUD_FadeBorder : HUD_Driver
{
    public float LerpVal;
    public Colour LerpCol;

    protected override void OnStep()
    {
        if (LerpVal == LerpCol.A)
            return;

        LerpCol.A = LerpVal;
        Paint(Get<UIBorder>(), LerpCol);
    }
}
