namespace Dravon;

/// <summary>The popup of an island that is raided for its goods. It tells what a clip would add.</summary>
public sealed class ModalMissionPopupDialogSingleResource : ModalMissionPopupDialogSingleCard
{
    protected override void Populate(int viewStage)
    {
        base.Populate(viewStage);
        ShowHint();
    }

    protected override void OnResourceBoostChange()
    {
        base.OnResourceBoostChange();
        ShowHint();
    }

    void ShowHint()
    {
        var hint = Host.Need<UITextBlock>("TextBlock: Description2");
        hint.SetShown(ResourceBoost is { IsAvailable: true, IsAwarded: false } && HasRoomForLoot);
        hint.Text = TextManager.Msg(
            "MISSIONPOPUP_PVESingleResource_Desc2", ("<VALUE>", MenuMode_Helpers.FormatNumber(ResourceBoost.Percentage)));
    }
}
