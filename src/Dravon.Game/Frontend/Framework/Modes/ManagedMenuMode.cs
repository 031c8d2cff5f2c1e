namespace Dravon;

/// <summary>What the menu knows of a screen, whether its scenes are loaded or not.</summary>
public abstract class ManagedMenuMode
{
    string[] groupsToRemoveOnEntry = [];

    public abstract string[] EnumerateScenes();

    public abstract void RegisterMode(LogicControllerBase controller);

    public abstract void DeRegisterMode(LogicControllerBase controller);

    /// <returns>Null between the unloading of its scenes and their next load.</returns>
    public abstract MenuMode? RegisteredMode();

    public void SetGroupsToRemoveOnEntry(string[] groupIDs) => groupsToRemoveOnEntry = groupIDs;

    public string[] GroupsToRemoveOnEntry() => groupsToRemoveOnEntry;

    public void ProcessExit_Async(Action done)
    {
        if (RegisteredMode() is { } screen)
            screen.ProcessExit_Async(done);
        else
            done();
    }
}

/// <summary>Makes the screen's object, and makes it anew when its scenes come back.</summary>
public sealed class ManagedMenuMode<T> : ManagedMenuMode
    where T : MenuMode, new()
{
    readonly MenuModes modeID;
    readonly string[] modeScenes;
    T? menuMode = new();

    public ManagedMenuMode(MenuModes modeID) => (this.modeID, modeScenes) = (modeID, menuMode.EnumerateScenes());

    public override string[] EnumerateScenes() => modeScenes;

    public override MenuMode? RegisteredMode() => menuMode;

    public override void RegisterMode(LogicControllerBase controller) =>
        controller.RegisterLogicMode((int)modeID, menuMode ??= new());

    public override void DeRegisterMode(LogicControllerBase controller)
    {
        if (menuMode == null)
            return;

        menuMode.Shutdown(MenuController.Instance);
        controller.DeRegisterLogicMode((int)modeID);
        menuMode = null;
    }
}
