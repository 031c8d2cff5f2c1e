/*
 * Keeps the star chest on the island up to date and claims its daily prize. OnStep compares the
 * star count, the chest's state and the time left with what was last shown, and writes on a
 * change. A tap goes to OnClickAction, which shows a tip while the chest is shut and otherwise
 * sends a request that OnClaimed finishes. The static methods for the day and the star count serve
 * the raid popup too.
 */
namespace Dravon;

/// <summary>The stars won against other captains today, and the chest that they open.</summary>
/// <remarks>Stars are counted in halves.</remarks>
public sealed class UIIslandPvPStars : Script
{
    const string ChestModel = "Assets/Interface/MetaGame_Quorl/3DShop/PrefabsNew/PF_HUD_IconCardCrate.prefab";

    public UIImage? UiImageStars;
    public UITextBlock? UiTextBlockStars, UiTextBlockTime;

    readonly XUIButton button = new();
    readonly ShownTime shownTime = new();
    NotificationIcon notifyIcon = null!;
    AssetRef? modelAsset;
    /// <summary>
    /// Like the null in shownOpen, -1 matches no real state, so the first step draws both the stars
    /// and the chest.
    /// </summary>
    int currentStarCountX2 = -1;
    bool? shownOpen;
    /// <summary>
    /// Held from the request until OnClaimed, which frees it on an error too, so that the player
    /// can try again.
    /// </summary>
    bool claiming;

    static ProfileManager Profile => ProfileManager.Instance;

    static int StarsNeededX2 => MetaConstsManager.MetaConsts.DailyStarsNeeded;

    public static DateTime GetQuantisedDay() => RewardManager.QuantiseToDay(Profile.GetServerTime());

    public static int GetStarCountX2() => Profile.Rules.StarsOn(GetQuantisedDay());

    /// <summary>The chest opens once a day.</summary>
    public static bool GetCanClaimReward(int starCountX2) => starCountX2 >= StarsNeededX2
        && (Profile.FindCard(MiscCards.StarChest)?.TimeStamps is not [{ } claimed, ..]
            || claimed.Time != GetQuantisedDay());

    protected override void OnCreated()
    {
        button.Bind(Get<UIButton>(), OnClickAction, XUIButton.StateType.AnimateSize);
        button.InstallEventHandlers();
        notifyIcon = new(Host.Need<UIElement>("UI BottomStrip Notification Icon"));
    }

    /// <summary>
    /// The asset is requested at the first enabling and kept through later ones; OnDestroyed gives
    /// it back.
    /// </summary>
    protected override void OnEnabled() => modelAsset ??= AssetManager.LoadAsset(ChestModel, ShowModel);

    protected override void OnStep()
    {
        var stars = GetStarCountX2();
        if (stars != currentStarCountX2)
            ShowStars(currentStarCountX2 = stars);

        // Asked at each step, because a new day or a finished claim changes the answer without a
        // tap.
        var open = GetCanClaimReward(stars);
        if (open != shownOpen)
            ShowOpen(open);

        var left = GetQuantisedDay().AddDays(1) - Profile.GetServerTime();
        // An open chest has its own text, written by ShowOpen, which the clock must not overwrite.
        if (open || !shownTime.Changes(left))
            return;

        UiTextBlockTime.Alive?.Text = TextManager.Msg(
            stars < StarsNeededX2 ? "ARCH_PvPStars_TimeRemaining" : "ARCH_PvPStars_TimeUntilNext",
            ("<VALUE>", MenuMode_Helpers.FormatTimeShort(left)));
    }

    protected override void OnDestroyed()
    {
        button.RemoveEventHandlers();
        AssetManager.UnloadAsset(modelAsset);
    }

    /// <remarks>On the map one tap arrives twice: from the button, and from its plot.</remarks>
    public void OnClickAction(UIControl control)
    {
        if (claiming)
            return;
        if (!GetCanClaimReward(currentStarCountX2))
        {
            ModalToolTipDialog.ShowTip(control, TextManager.Msg("TOOLTIP_StarChest"));
            return;
        }

        claiming = true;
        Profile.SnapshotCards();
        // Emptied before the request, so that prizes found in OnClaimed belong to this claim and
        // not to an earlier one.
        Profile.VeryRawRewards = null;
        MenuMode_Helpers.SendBehindWait(OnClaimed, Profile.RequestDailyStar);
    }

    void OnClaimed(bool error)
    {
        claiming = false;
        if (error)
            ServerErrorHandler.ProcessServerError();
        else if (Profile.VeryRawRewards is { FriendlyIDs: [_, ..] } prizes)
            ModalCardRewardDialog.InvokeAsync_PVPDailyStars(prizes, onComplete: null);
    }

    void ShowStars(int starsX2)
    {
        // Stars beyond the need are cut off, and halves become whole stars: 7 of 10 halves give
        // 3.5 of 5 and a bar at 0.7.
        var (won, needed) = (Math.Min(starsX2, StarsNeededX2) / 2f, StarsNeededX2 / 2f);
        UiTextBlockStars.Alive?.Text = $"{MenuMode_Helpers.FormatFPNumber(won)}/{MenuMode_Helpers.FormatFPNumber(needed)}";
        UiImageStars.Alive?.FillAmount = needed > 0 ? won / needed : 0;
        // The clock's wording depends on the count, so the remembered time is dropped to have the
        // text written again even if the time reads the same.
        shownTime.Forget();
    }

    void ShowOpen(bool open)
    {
        shownOpen = open;
        shownTime.Forget();
        notifyIcon.Update(open);
        if (open)
            UiTextBlockTime.Alive?.Text = TextManager.Msg("ARCH_PvPStars_Open");
    }

    void ShowModel(AssetRef loaded)
    {
        // Loading can end after this script is gone, and then nothing is copied.
        if (this != null)
            loaded.GetAsset<SceneObject>().Alive?.Copy(Host.Need("ChestModel"));
    }
}
