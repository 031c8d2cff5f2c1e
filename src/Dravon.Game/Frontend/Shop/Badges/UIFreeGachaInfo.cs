/*
 * Keeps a badge on the time until the next free card pack, and opens the pack screen when it is
 * tapped. Each step asks NotifyIcon_Gacha for the time left and hands it to the base class, which
 * makes a new text only when the key or the shown time differs.
 */
namespace Dravon;

/// <summary>Counts down to the next free card pack.</summary>
public sealed class UIFreeGachaInfo() : UIInfoBadge<UIFreeGachaInfo>("PF_HUD_IconCardPack")
{
    protected override string Title => TextManager.Msg("FREEGACHA_Badge_Prompt");

    /// <summary>The free gems quest has its place for as long as that runs.</summary>
    public static bool GetIsVisible() =>
        ProfileManager.Instance.GetHQLevel() >= MetaConstsManager.MetaConsts.MinLevelForGachaMode
        && !UIFreeGemsInfo.GetIsVisible();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        var guest = VIPManager.Instance.GetPlayerIsVIPMember();
        Host.Need<UIImage>("Image: Case").AtlasSprite = guest ? "Case_Vip" : "Case";
        Host.Need<UITextBlock>("TextBlock: Prompt").TextManagerMessage =
            guest ? "FREEGACHA_Badge_PromptVIP" : "FREEGACHA_Badge_Prompt";
    }

    protected override void OnStep()
    {
        // At zero or less the countdown gives way to the collect prompt.
        if (NotifyIcon_Gacha.GetTimeUntilFreeGachaAvailable(out var time))
            ShowTime(time > TimeSpan.Zero ? "FREEGACHA_Badge_Time" : "FREEGACHA_Badge_Collect", time);
        LoadDynamicModels();
    }

    protected override void OnClickAction()
    {
        if (GetIsVisible())
            MenuMode_Gacha.OpenAtFreePack();
    }
}
