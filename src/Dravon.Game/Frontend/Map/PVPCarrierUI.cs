namespace Dravon;

/// <summary>The panel above the carrier, from which raids on other players start.</summary>
public sealed partial class PVPCarrierUI : Script
{
    public SceneObject? LinkedObject { get; private set; }

    public void LinkToGameObject(SceneObject carrier) => LinkedObject = carrier;
}
