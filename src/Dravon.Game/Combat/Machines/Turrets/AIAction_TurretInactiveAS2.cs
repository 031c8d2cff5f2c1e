namespace Dravon;

/// <summary>Shows a turret that has nothing to do. It is for an attack pattern to let it look about.</summary>
public sealed class AIAction_TurretInactiveAS2 : MachineAction
{
    public override string ActionTokenName => "turretInactiveAS2";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        Show();
    }

    public override bool RemoveActionOnDeactivate() => true;
}
