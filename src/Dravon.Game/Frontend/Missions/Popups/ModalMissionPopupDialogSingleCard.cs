/*
 * Extends the common popup with the mission's own text and a reward section, which is made in
 * BindElements, filled in Populate, filled again when the resource boost changes, and released in
 * CleanUp. BindElements must therefore have run before the others.
 */
namespace Dravon;

/// <summary>The popup of an island with one mission, which is raided for its prize.</summary>
public class ModalMissionPopupDialogSingleCard : ModalMissionPopupDialog
{
    UIRewardSection uiRewardSection = null!;

    protected override void BindElements()
    {
        base.BindElements();
        uiRewardSection = new(Host);
    }

    protected override void Populate(int viewStage)
    {
        base.Populate(viewStage);
        UiTextBlockDescription.Text = TextManager.MsgOrText(MissionData.MissionDescription);
        uiRewardSection.Populate(MissionData, viewStage, showResources: true, showCards: true);
    }

    protected override void OnResourceBoostChange()
    {
        base.OnResourceBoostChange();
        uiRewardSection.RepopulateForResourceBoost();
    }

    protected override void CleanUp() => uiRewardSection.CleanUp();
}
