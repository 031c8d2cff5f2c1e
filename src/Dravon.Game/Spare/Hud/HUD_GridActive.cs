namespace Dravon;

/// <summary>Switches a grid off while the own z scale is next to nothing.</summary>
public sealed class HUD_GridActive : Script
{
    public UIGrid? GridObj;

    protected override void OnStep() => GridObj.Alive?.Host.Active = Transform.LocalScale.Z > 0.05f;
}
