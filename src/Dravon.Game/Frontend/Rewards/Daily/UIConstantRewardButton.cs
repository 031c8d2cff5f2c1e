/*
 * Drives a home button that stands for one slot of the ConstantRewardManager. A step picks the
 * slot afresh once the cards have changed and the list of finds has arrived, then shows either a
 * countdown or the call to collect. A click claims that slot through the server and then opens the
 * card dialog, or shows a tip while the time is not up.
 */
namespace Dravon;

/// <summary>The button at home for what is washed ashore. It counts down to the next find, and collects it.</summary>
public sealed class UIConstantRewardButton : UIHomeButton
{
    const int NoSlot = -1;

    readonly ShownTime shownTime = new();
    NotificationIcon notifyIcon = null!;
    UITextBlock uiTextBlockTime = null!;
    CardsWatch cards;
    int slot = NoSlot;

    static ConstantRewardManager Rewards => ConstantRewardManager.Instance;

    protected override void OnCreated()
    {
        Button.Bind(Host.Need<UIButton>("Button:Ashore"), OnClick, XUIButton.StateType.AnimateSize);
        uiTextBlockTime = Host.Need<UITextBlock>("TextBlock: Time");
        notifyIcon = new(Host.Need<UIGrid>("Grid:NotificationIcon"));
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        cards = default;
    }

    protected override void OnStep()
    {
        // The list of finds comes after the boot, and so perhaps after the first step.
        if (cards.HaveChanged && Rewards.ConstantRewardData.Count > 0)
            ChooseSlot();

        Button.GetUIButton()!.SetShown(slot != NoSlot);
        if (slot == NoSlot)
            return;

        var ready = Rewards.RewardAvailable(slot);
        // The added second keeps a running countdown apart from zero, which stands for ready: with
        // 0.4 seconds left, 1.4 are formatted.
        var left = ready ? TimeSpan.Zero : Rewards.GetRewardTimeRemaining(slot) + TimeSpan.FromSeconds(1);
        notifyIcon.Update(ready);
        if (shownTime.Changes(left))
            uiTextBlockTime.Text = ready ? TextManager.Msg("CONSTANT_Collect") : MenuMode_Helpers.FormatTimeShort(left);
    }

    void ChooseSlot()
    {
        cards.Note();
        // NoSlot is passed as the default because 0 is itself a slot. With nothing to show the
        // range is empty, the result is -1 and OnStep hides the button.
        slot = Enumerable.Range(0, Rewards.CanShowRewards() ? ConstantRewardManager.Slots : 0)
            .FirstOrDefault(Rewards.RewardValid, NoSlot);
        Rewards.SyncRewards();
        shownTime.Forget();
    }

    void OnClick(UIControl control)
    {
        if (!Rewards.RewardAvailable(slot))
        {
            ModalToolTipDialog.ShowTip(control, TextManager.Msg("TOOLTIP_Constant"));
            return;
        }

        ProfileManager.Instance.SnapshotCards();
        MenuMode_Helpers.AskServer(
            done => Rewards.ClaimActiveReward(slot, done),
            () => ModalCardRewardDialog.InvokeAsync_Generic(new RewardCardHelper().GatherRewards(null), null));
    }
}
