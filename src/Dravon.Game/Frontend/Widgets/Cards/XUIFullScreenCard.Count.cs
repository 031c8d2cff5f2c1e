/*
 * Counts a member's level from its old to its new figure, while a bar, an arrow and a prompt
 * follow. BindCount has to run first. ShowCardCount then stores the levels and draws the start,
 * Update moves the time on in every step, and DrawCount turns that time into the picture. The sign
 * of animationTime says whether a count is running, so HideCardCount ends one just by making it
 * negative.
 */
namespace Dravon;

// The bar on which a reward counts the member's level up.
public sealed partial class XUIFullScreenCard
{
    const float Stopped = -1;
    const float CountSeconds = 1, CountSecondsPerLevel = 0.01f;

    UIElement? uiElementXPAndCardCount;
    UIImage? uiImageXP, uiImageXPArrow;
    UITextBlock? uiTextBlockXP, uiTextBlockNewCardUnlocked, uiTextBlockUpgradeAvailable;
    int animationOldLevel, animationNewLevel, animationMaxLevel;

    /// <summary>The level that was drawn last.</summary>
    int? animationCurrentLevel;

    bool animationShowLevelPrompt, animationIsNewCard, animationAdvance;
    float animationTime = Stopped, animationDuration = CountSeconds, animationDelay;

    public void ShowCardCount(int oldLevel, int newLevel, bool showLevelPrompt, int maxLevel)
    {
        Part<UITextBlock>("TextBlock: CardCount").Text = $"x{Math.Max(1, newLevel - oldLevel)}";
        (animationOldLevel, animationNewLevel, animationMaxLevel) = (oldLevel, newLevel, maxLevel);
        animationShowLevelPrompt = showLevelPrompt;
        animationIsNewCard = NotifyIcon_Squad.GetIsNewCard(current?.Card);
        (animationTime, animationAdvance, animationCurrentLevel) = (0, true, null);
        // Ten levels take 1 + 10 * 0.01 = 1.1 seconds, so a large gain runs through its levels
        // much faster than a small one.
        animationDuration = CountSeconds + (newLevel - oldLevel) * CountSecondsPerLevel;
        uiElementXPAndCardCount.Alive?.SetDrawn(true);
        // Puts the old level on the bar at once, even if the advance is held next. The null level
        // set above keeps this first draw silent.
        DrawCount(0);
    }

    public void HideCardCount()
    {
        animationTime = Stopped;
        uiElementXPAndCardCount.Alive?.SetDrawn(false);
    }

    /// <summary>Holds the count while the dialog turns the card over, and lets it go after a delay.</summary>
    public void SetAnimationAdvance(bool allow, float delay = 0)
    {
        animationAdvance = allow;
        if (allow)
            animationDelay = delay;
    }

    public void Update()
    {
        if (animationTime < 0 || !animationAdvance)
            return;

        // The delay runs down only while the advance is allowed, and the step that uses it up
        // already moves the count.
        animationDelay = MathF.Max(0, animationDelay - Clock.Delta);
        if (animationDelay > 0)
            return;

        animationTime += Clock.Delta;
        // The step that passes the end is still drawn before the count stops; just short of it,
        // rounding down would leave the level one too low.
        DrawCount(animationTime / animationDuration);
        if (animationTime > animationDuration)
            animationTime = Stopped;
    }

    void DrawCount(float progress)
    {
        // From 3 to 5, a progress of 0.75 gives 4.5: the figures say 4 while the bar is filled for
        // 4.5. The bar moves in each step, the rest only when the whole level changes.
        var exact = Maths.Lerp(animationOldLevel, animationNewLevel, progress);
        var level = (int)MathF.Floor(exact);
        uiImageXP.Alive?.FillAmount = XUIMiniSquadCard.LevelFill(exact, animationMaxLevel);
        if (level == animationCurrentLevel)
            return;

        if (animationCurrentLevel != null)
            Audio.Post("Hud/Toggle");

        animationCurrentLevel = level;
        var full = level >= animationMaxLevel;
        uiTextBlockXP.Alive?.Text = XUIMiniSquadCard.LevelText(level, animationMaxLevel);
        uiImageXP.Alive?.AtlasSprite = full ? "SquadCard_BarGreen" : "SquadCard_BarBlue";
        uiImageXPArrow.Alive?.AtlasSprite = full ? "SquadCard_ArrowGreen" : "SquadCard_Arrow";
        // The two prompts exclude each other: below the maximum only a new member is announced,
        // from the maximum on only the upgrade.
        uiTextBlockNewCardUnlocked.Alive?.SetDrawn(animationShowLevelPrompt && animationIsNewCard && !full);
        uiTextBlockUpgradeAvailable.Alive?.SetDrawn(animationShowLevelPrompt && full);
    }

    void BindCount(SceneObject card)
    {
        uiElementXPAndCardCount = card.Need<UIGrid>("Grid: XPAndCardCount");
        uiImageXP = card.Need<UIImage>("Image: XP");
        uiImageXPArrow = card.Need<UIImage>("Image: XP Arrow");
        uiTextBlockXP = card.Need<UITextBlock>("TextBlock: XP");
        uiTextBlockNewCardUnlocked = card.Need<UITextBlock>("TextBlock: NEW CARD UNLOCKED");
        uiTextBlockUpgradeAvailable = card.Need<UITextBlock>("TextBlock: UPGRADE AVAILABLE");
    }
}
