namespace Dravon;

/// <summary>The welcome of the very first mission. The clock stands still meanwhile.</summary>
public sealed class GameMode_Tutorial(DravonGameController gameCtrl) : GameLogicMode(gameCtrl)
{
    GameTutorialDialog? dialog;

    /// <summary>The squad stays behind on the jetty: it would stand where the guides do.</summary>
    public override void Begin(int previousMode)
    {
        dialog = GameTutorialDialog.OpenFirstPlay();
        if (dialog != null)
            ViewFight(GameCtrl.GetSectionBuilding(destroyedCheck: true));
    }

    public override void Update()
    {
        if (dialog == null || !dialog.IsActiveV())
            GameCtrl.SetMode(DravonGameController.GameMode.SectionTransition);
        else if (InputManager.GoesOn)
            dialog.DoOnClick();
    }

    public override void End(int nextMode) => GameTutorialDialog.CloseTutorialDialog();
}
