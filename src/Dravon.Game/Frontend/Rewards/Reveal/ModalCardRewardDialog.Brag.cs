namespace Dravon;

// Telling the cartel about the card that shows.
public sealed partial class ModalCardRewardDialog
{
    readonly BragPanel bragUI = new();
    BragDataItem? bragData;
    bool bragInAction;

    /// <summary>The texts of a brag in the cartel's chat: its key, the card, then the details.</summary>
    public static string[] BragMessage(RewardType type, MetaCard card, string[] details, string? bragText = null)
    {
        var kind = type switch
        {
            RewardType.Mission when details is [{ Length: > 0 }, ..] => "MissionDescription",
            >= RewardType.GachaFree and <= RewardType.GachaPremium_SuperLegendary => "Gacha",
            RewardType.InboxReward => "InboxGift",
            _ => type.ToString(),
        };
        var key = bragText is { Length: > 0 } && TextManager.GetHasMessage(bragText)
            ? bragText
            : $"CARTELMESSAGE_Brag_{kind}";
        return [key, card.IsCommodityCard ? $"{card.FID}:{card.Value}" : card.FID, .. details];
    }

    void SetupBragData(string prefKey, float delayInSeconds) => bragData ??= new(prefKey, delayInSeconds);

    void OnClickBrag(UIControl control)
    {
        if (bragInAction || cardShown == null)
            return;

        bragInAction = true;
        var message = BragMessage(origin.Type, cardShown.Card, origin.Details, origin.BragText);
        MenuMode_Helpers.SendBehindWait(
            OnBragged, done => ProfileManager.Instance.RequestCartelChatPutNew(message, done));
    }

    void OnBragged(bool error)
    {
        bragInAction = false;
        if (error)
        {
            ServerErrorHandler.ProcessServerError();
            return;
        }

        bragData?.LastTime = Clock.UtcNow;
        ChatCartelManager.Instance.RequestUpdate();
        if (IsOpen)
            Advance();
    }

    /// <summary>When the player last bragged, about a card of any origin.</summary>
    sealed class BragDataItem(string prefKey, float delayInSeconds)
    {
        public DateTime LastTime { get; set; } =
            long.TryParse(PlayerPrefsHelper.ReadString(prefKey, "0"), out var ticks)
            && ticks >= 0 && ticks <= DateTime.MaxValue.Ticks
                ? new(ticks, DateTimeKind.Utc)
                : new(2000, 1, 1, 0, 0, 0, DateTimeKind.Utc);

        /// <remarks>A clock that has been set back since would make the player wait for hours.</remarks>
        public TimeSpan Remaining => LastTime > Clock.UtcNow
            ? TimeSpan.Zero
            : LastTime - Clock.UtcNow + TimeSpan.FromSeconds(Math.Round(delayInSeconds));

        public void Store() => PlayerPrefsHelper.WriteString(prefKey, $"{LastTime.Ticks}");
    }

    sealed class BragPanel
    {
        readonly XUIButton buttonBrag = new();
        readonly ShownTime shownTime = new();
        TimelineController? timelineController;

        public void Bind(SceneObject dialog, Action<UIControl> onClick)
        {
            var button = dialog.Need("Grid:BragRarity").Need<UIButton>("Button: Brag");
            buttonBrag.Bind(button, onClick, XUIButton.StateType.AnimateBorderColours);
            buttonBrag.InstallEventHandlers();
            timelineController = dialog.Need<TimelineController>("Timeline Controller Show BragRarity");
            Hide();
        }

        public void Show()
        {
            shownTime.Forget();
            timelineController.Alive?.Time = 0;
            timelineController.Alive?.Host.Active = true;
        }

        public void Hide() => timelineController.Alive?.Host.Active = false;

        public void Update(BragDataItem brag)
        {
            if (timelineController.Alive?.Host.Active != true)
                return;

            var ready = brag.Remaining <= TimeSpan.Zero;
            if (!shownTime.Changes(ready ? TimeSpan.Zero : brag.Remaining) && ready == buttonBrag.IsEnabled())
                return;

            buttonBrag.SetText(
                ready
                    ? TextManager.Msg("BRAG_ButtonText")
                    : TextManager.Msg("BRAG_ButtonWait", ("<VALUE>", MenuMode_Helpers.FormatTimeShort(brag.Remaining))));
            buttonBrag.EnableButton(ready);
        }
    }
}
