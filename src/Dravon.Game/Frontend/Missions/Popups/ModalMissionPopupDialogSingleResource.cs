namespace Dravon;

/// <summary>The popup of an island that is raided for its goods. It tells what a clip would add.</summary>
public sealed class ModalMissionPopupDialogSingleResource : ModalMissionPopupDialogSingleCard
{
    protected override void Populate(int viewStage)
    {
        base.Populate(viewStage);
        var hint = Host.Need<UITextBlock>("TextBlock: Description2");
        hint.SetShown(OffersAdvert(MissionUID) && HasRoomForLoot);
        hint.Text = TextManager.Msg(
            "MISSIONPOPUP_PVESingleResource_Desc2",
            ("<VALUE>", MenuMode_Helpers.FormatNumber(AdvertPercent(MissionUID))));
    }
}
