namespace Dravon;

// What only raids on players and on resource bases have: another opponent for a price, and a countdown.
public sealed partial class MenuMode_IslandInspector
{
    UIElement buttonNewEnemy = null!, buttonSpinRBase = null!, textTimeLeft = null!;
    DateTime switchEnemyTimeStart;

    // Later: gives the two buttons their handlers.
    void BindEnemyButtons()
    {
        buttonNewEnemy = uiScene.Need<UIElement>("Button: NewEnemy");
        buttonSpinRBase = uiScene.Need<UIElement>("Button: SpinRBase");
        textTimeLeft = uiScene.Need<UIElement>("TextBlock: TimeLeft");
    }

    void ShowEnemyButtons(bool shown)
    {
        buttonNewEnemy.SetShown(shown && IsPvP);
        textTimeLeft.SetShown(shown && IsPvP);
        buttonSpinRBase.SetShown(shown && RBaseManager.Instance.AttackingRBase);
    }

    void ResetEnemySwitchTimer() => switchEnemyTimeStart = Profile.GetServerTime();

    // Later: prices the next enemy, frees the spin when its time has come, and counts down to the forced attack.
    static void UpdateEnemyButtons()
    {
    }
}
