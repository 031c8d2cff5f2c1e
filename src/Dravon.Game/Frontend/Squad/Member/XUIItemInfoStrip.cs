namespace Dravon;

/// <summary>
/// One card's figures, skill and medals, with the button for its next step or the timer of a running one.
/// </summary>
/// <remarks>Its screen binds it, fills it, and updates it in every step.</remarks>
public abstract class XUIItemInfoStrip
{
    const string ProgressTemplateValue = "<VALUE>";
    const string ProgressTemplateValueSuffix = "<VALUE> <#C0F13E><SUFFIX></>";
    const float DescriptionMargin = 5;

    readonly XUIMiniSquadCard miniCard = new();
    readonly FigureBar progressHP = new(), progressATK = new();
    readonly XUIPurchaseButton buttonLevelUp = new();
    readonly XUIPurchaseButton buttonFinishNow = new() { AsksSooner = true };
    readonly XUIButton buttonMaxLevel = new();
    XUIProgressBar? progressLevel;
    UIImage uiImageHP = null!, uiImageATK = null!, uiImageMedals = null!;
    UITextBlock uiTextBlockSkillHeader = null!, uiTextBlockSkillCategory = null!, uiTextBlockSkillDesc = null!;
    UITextBlock uiTextBlockMedals = null!, uiTextBlockPromotingTime = null!;
    UIElement uiElementMedals = null!, uiElementPromoting = null!, uiElementNoSkill = null!, levelUpElement = null!;
    UIScrollViewer uiScrollViewerDesc = null!;
    Action? onFinishedPromotion;
    MetaCard? card;
    Offer? offer;

    /// <summary>Whose figures were shown last.</summary>
    MetaID? compared;

    /// <summary>In which the next step is paid; null if none is shown.</summary>
    string? medal;

    long shownSeconds;
    bool showHP = true, promoting, autoScrollDir;

    public void Bind(
        SceneObject goParent, Action<UIControl> onClickLevelUp, Action<UIControl> onClickFinishNow,
        Action onFinishedPromotion, Action<UIControl>? onMaxLevel, bool showHP)
    {
        (this.onFinishedPromotion, this.showHP) = (onFinishedPromotion, showHP);
        foreach (var link in goParent.AllBelow<PrefabLink>())
            link.Initialise();

        miniCard.Bind(goParent.Need("UI Small Squad Card"));
        progressHP.Bar.Bind(BarIn(goParent.Need("Link: Progress: HP")), ProgressTemplateValue);
        progressATK.Bar.Bind(BarIn(goParent.Need("Link: Progress: ATK")), ProgressTemplateValue);
        if (goParent.Below("Link: Progress: Level").Alive is { } level)
            (progressLevel = new()).Bind(BarIn(level), TextManager.Msg("ITEMINFOSTRIP_LevelProgress_Text"));

        uiImageHP = goParent.Need<UIImage>("Image: HP");
        uiImageATK = goParent.Need<UIImage>("Image: ATK");
        uiTextBlockSkillHeader = goParent.Need<UITextBlock>("TextBlock: Skill Header");
        uiTextBlockSkillCategory = goParent.Need<UITextBlock>("TextBlock: Skill Category");
        uiTextBlockSkillDesc = goParent.Need<UITextBlock>("TextBlock: Skill Description");
        uiElementNoSkill = goParent.Need<UIElement>("TextBlock: No Skill");
        uiScrollViewerDesc = goParent.Need<UIScrollViewer>("ScrollViewer: Description");
        uiTextBlockMedals = goParent.Need<UITextBlock>("TextBlock: Medals");
        uiImageMedals = goParent.Need<UIImage>("Image: Medals");
        uiElementMedals = goParent.Need<UIElement>("Border: Medals");

        levelUpElement = goParent.Need<UIElement>("Link: Button: Level Up");
        buttonLevelUp.Bind(ButtonIn(levelUpElement.Host), onClickLevelUp);
        uiElementPromoting = goParent.Need<UIElement>("Border: Promoting");
        uiTextBlockPromotingTime = uiElementPromoting.Host.Need<UITextBlock>("TextBlock: Time");
        buttonFinishNow.Bind(ButtonIn(uiElementPromoting.Host.Need("Link: Button: Finish Now")), onClickFinishNow);
        buttonMaxLevel.Bind(goParent.Need<UIButton>("UIButton: MaxLevel"), onMaxLevel);

        static UIElement BarIn(SceneObject link) => link.Need<UIElement>("UI Progress Bar");

        static UIButton ButtonIn(SceneObject link) => link.Need<UIButton>("UI Purchase Button");
    }

    /// <summary>Coming from any other screen, the first card shows no change.</summary>
    public void OnBegin(int prevMode)
    {
        if (prevMode != (int)MenuModes.SquadMember)
            ForgetFigures();
    }

    /// <summary>The next card has become neither stronger nor weaker.</summary>
    public void ForgetFigures() => compared = null;

    public void CleanUp()
    {
        miniCard.CleanUp();
        buttonLevelUp.GetButton().RestoreToOriginal();
        buttonFinishNow.GetButton().RestoreToOriginal();
        (card, promoting) = (null, false);
    }

    public void AddButtonHandlers()
    {
        buttonLevelUp.AddButtonHandlers();
        buttonFinishNow.AddButtonHandlers();
    }

    public void RemoveButtonHandlers()
    {
        buttonLevelUp.RemoveButtonHandlers();
        buttonFinishNow.RemoveButtonHandlers();
    }

    public UIButton? GetButtonLevelUp() => buttonLevelUp.GetButton().GetUIButton();

    public XUIPurchaseButton GetPurchaseButtonLevelUp() => buttonLevelUp;

    public UIButton? GetButtonFinish() => buttonFinishNow.GetButton().GetUIButton();

    /// <param name="showDeltas">Shows for a moment how the figures differ from this card's last ones.</param>
    /// <param name="forceMaxHP">
    /// The least that the full bar stands for; likewise <paramref name="forceMaxATK"/>.
    /// </param>
    /// <param name="pickSquad">The screen labels the button itself.</param>
    public void Populate(MetaCard card, bool showDeltas, int forceMaxHP, float forceMaxATK, bool pickSquad)
    {
        if (string.IsNullOrEmpty(card.FID))
            return;

        this.card = card;
        showDeltas &= card.IID == compared;
        compared = card.IID;
        var stats = GetStats(card);
        offer = stats.Offer;
        uiImageHP.SetDrawn(showHP);
        progressHP.Bar.GetUIElement()!.SetDrawn(showHP);
        if (showHP)
            progressHP.Show(stats.CurrentHP, Math.Max(stats.MaxHP, forceMaxHP), showDeltas);

        progressATK.Show(stats.CurrentATK, MathF.Max(stats.MaxATK, forceMaxATK), showDeltas);
        MenuMode_Helpers.GetDamageSpriteAndColour(stats.AttackType, out var sprite, out var colour);
        uiImageATK.AtlasSprite = sprite;
        progressATK.Bar.SetValueBarColour(colour);
        ShowLevel(stats.CurrentLevel, stats.MaxLevel);
        miniCard.Populate(card, showRank: true, showATK: false, showPrestige: true);

        var (header, description, category) = GetTexts(card);
        uiTextBlockSkillHeader.Text = header;
        uiTextBlockSkillDesc.Text = description;
        uiTextBlockSkillCategory.Text = category;
        uiElementNoSkill.SetDrawn(header.Length == 0);

        (promoting, shownSeconds) = (card.UnderConstruction(out var remaining), -1);
        uiElementPromoting.SetDrawn(promoting);
        if (promoting)
            ShowTimeLeft(remaining);

        medal = pickSquad ? OfferPick() : OfferNextStep(card);
        uiImageMedals.AtlasSprite = medal ?? "";
        uiImageMedals.SetDrawn(medal != null);
        CountMedals();
    }

    public void CountMedals() => uiTextBlockMedals.Text =
        medal == null ? "" : MenuMode_Helpers.FormatNumber(ProfileManager.Instance.Commodity(medal));

    public void ShowMaxLevel(bool maxLevel)
    {
        buttonMaxLevel.GetUIButton().Alive?.SetDrawn(maxLevel);
        levelUpElement.Row = maxLevel ? 0 : 1;
    }

    /// <summary>Without a next step there is nothing to count, and the button takes the room.</summary>
    public void ShowMedals(bool show)
    {
        show &= offer?.Price != null;
        (levelUpElement.Row, levelUpElement.RowSpan) = show ? (1, 1) : (0, 2);
        uiElementMedals.SetShown(show);
    }

    public void Update()
    {
        if (card == null)
            return;

        if (promoting)
            FollowPromotion(card);

        progressHP.Update();
        progressATK.Update();
        autoScrollDir =
            XUIFullScreenCard.AutoScrollPanel(
                uiTextBlockSkillDesc, uiScrollViewerDesc, DescriptionMargin, autoScrollDir);
    }

    protected abstract (string Header, string Description, string Category) GetTexts(MetaCard card);

    protected abstract Figures GetStats(MetaCard card);

    void ShowLevel(int level, int maxLevel)
    {
        progressLevel?.SetRange(0, maxLevel);
        progressLevel?.SetValue(level);
        progressLevel?.Update();
        if (level == maxLevel)
            progressLevel?.SetText(TextManager.Msg("ITEMINFOSTRIP_MaxLevel"));
    }

    /// <summary>It ends with its timer, or for gems; then the server has sent the card anew.</summary>
    void FollowPromotion(MetaCard shown)
    {
        card = ProfileManager.Instance.FindCard(shown.IID) ?? shown;
        if (card.UnderConstruction(out var remaining))
        {
            ShowTimeLeft(remaining);
            return;
        }

        promoting = false;
        onFinishedPromotion?.Invoke();
    }

    void ShowTimeLeft(TimeSpan remaining)
    {
        if ((long)remaining.TotalSeconds == shownSeconds)
            return;

        shownSeconds = (long)remaining.TotalSeconds;
        uiTextBlockPromotingTime.Text = MenuMode_Helpers.FormatTime(remaining);
        buttonFinishNow.PopulateForCommodity(
            CommodityAmount.Gems(card!.GetFinishCost()), TextManager.Msg("ITEMINFOSTRIP_Promoting_FinishNow"));
    }

    string? OfferPick()
    {
        buttonLevelUp.EnableButton(true);
        buttonLevelUp.SetVisibility(UIElement.VisibilityType.Visible);
        return null;
    }

    /// <returns>The medal in which the step is paid, if it has a price.</returns>
    string? OfferNextStep(MetaCard card)
    {
        buttonLevelUp.SetVisibility(UIElement.VisibilityType.Visible);
        if (offer is not { } step)
        {
            buttonLevelUp.EnableButton(false, autoColourText: false);
            if (CardDefinitionManager.Instance.CardDefinition(card.FID) is { LevelUpID.Length: > 0 })
                buttonLevelUp.SetVisibility(UIElement.VisibilityType.Collapsed);
            else
                buttonLevelUp.PopulateForText(TextManager.Msg("ITEMINFOSTRIP_MaxRank"));

            return null;
        }

        var heading = TextManager.Msg(
            step.IsPromotion ? "ITEMINFOSTRIP_LevelPromote_ButtonText" : "ITEMINFOSTRIP_LevelUp_ButtonText");
        if (step.Price is { } price)
            buttonLevelUp.PopulateForCommodity(price, heading);
        else
            buttonLevelUp.PopulateForText(heading);

        buttonLevelUp.SetDisplayOnly(step.IsPromotion); // its dialog offers more than one way to pay
        buttonLevelUp.EnableButton(step.IsDue);
        return step.Price?.Commodity;
    }

    /// <param name="Offer">Null after the last step.</param>
    public readonly record struct Figures(
        int CurrentHP, int MaxHP, float CurrentATK, float MaxATK, int CurrentLevel, int MaxLevel,
        DamageElement AttackType, Offer? Offer);

    /// <summary>The next step, as its button offers it.</summary>
    /// <param name="IsDue">False for a promotion that is shown before its time.</param>
    public sealed record Offer(CommodityAmount? Price, bool IsPromotion, bool IsDue = true);

    /// <summary>A bar that tells for a few seconds by how much its value has changed.</summary>
    sealed class FigureBar
    {
        const float FlashSeconds = 3;

        float previous, flashTimer = -1;

        public XUIProgressBar Bar { get; } = new();

        public void Show(float value, float max, bool showDelta)
        {
            var change = showDelta ? value - previous : 0;
            var suffix = (change > 0 ? "+" : "") + MenuMode_Helpers.FormatFPNumber(change);
            (previous, flashTimer) = (value, change == 0 ? 0 : FlashSeconds);
            Bar.SetTextTemplate(
                change == 0 ? ProgressTemplateValue : ProgressTemplateValueSuffix.Replace("<SUFFIX>", suffix));
            Bar.SetRange(0, max);
            Bar.SetValue(value);
            Bar.Update();
        }

        public void Update()
        {
            if (flashTimer < 0 || (flashTimer -= Clock.Delta) >= 0)
                return;

            Bar.SetTextTemplate(ProgressTemplateValue);
            Bar.Update();
        }
    }
}
