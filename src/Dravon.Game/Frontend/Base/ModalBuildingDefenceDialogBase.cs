namespace Dravon;

/// <summary>What the dialogs that arm a building have in common.</summary>
public abstract partial class ModalBuildingDefenceDialogBase : Script
{
    public static ModalBuildingDefenceDialogBase? ActiveDialog() => SceneObject.First<ModalBuildingDefenceDialogBase>();
}
