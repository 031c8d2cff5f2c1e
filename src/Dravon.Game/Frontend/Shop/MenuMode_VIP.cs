/*
 * Shows the player's points, the level they reach and what each level unlocks. InitMenuScene puts
 * the current points on the screen at once; later changes arrive in OnCardsChanged, which only
 * sets a target, and Update counts towards it. Each step of the count goes through
 * PopulateForPoints, which fills meter and panels and changes emblem and flames when a level is
 * crossed. Someone who is no member sees an empty bar and locked panels.
 */
namespace Dravon;

/// <summary>The club of the island's guests: the player's points on a meter, and what each level beside it grants.</summary>
public sealed class MenuMode_VIP() : MenuMode_ClubScreen("MenuScene_VIP")
{
    /// <summary>Everybody has the first level, so it has no panel.</summary>
    const int FirstPanelLevel = 2, Panels = 5;

    UIBuff[] uiBuffs = [];
    UIMeter uiMeter = null!;
    XUIButton buttonGetGems = null!;
    TimelineController timelineFlames = null!;
    bool vipIsMember;

    /// <summary>The points shown count towards the target, by the delta each second.</summary>
    int vipPointsCurrent, vipPointsTarget, vipPointsDelta;

    /// <summary>Whose flames show.</summary>
    int vipLevel;

    static VIPManager Levels => VIPManager.Instance;

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        buttonGetGems = Buttons.Bind(Root, "Button: Get Gems", _ => ModalShopDialog.InvokeAsync());
        var body = Root.Need("Grid: BodyNew");
        uiMeter = new(body.Need("Grid: BarMain"));
        uiBuffs =
        [
            .. Enumerable.Range(0, Panels).Select(i => new UIBuff(body.Need($"Grid: Buff {i + 1}"), i + FirstPanelLevel)),
        ];
        timelineFlames = Root.Need<TimelineController>("FlamesTimeline");
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        base.Begin(menu, previousMode);
        TutorialDialog.DoFirstVIP();
    }

    public override void Update(MenuController menu)
    {
        base.Update(menu);
        // The count waits while a dialog is open, so that the player gets to see it.
        if (vipPointsCurrent != vipPointsTarget && !UIRoot.IsModalActive())
        {
            // A gain of 600 at 60 frames a second moves by 10 a frame and takes about one second.
            // A gain of 30 would round down to 0 and never arrive, hence the least step of 1. The
            // clamp keeps the last step from passing the target, in either direction.
            var step = Math.Max(1, (int)(vipPointsDelta * Clock.Delta));
            vipPointsCurrent += Math.Clamp(vipPointsTarget - vipPointsCurrent, -step, step);
            PopulateForPoints();
        }
    }

    public override void End(MenuController menu, int nextMode)
    {
        timelineFlames.Host.Active = false;
        base.End(menu, nextMode);
    }

    protected override void OnCardsChanged()
    {
        base.OnCardsChanged();
        vipIsMember = Levels.GetPlayerIsVIPMember();
        // The delta is the distance from the points now shown, not from the old target, so a
        // change in the middle of a count sets a fitting speed.
        if (ProfileManager.Instance.VIP() is var points && points != vipPointsTarget)
            (vipPointsTarget, vipPointsDelta) = (points, Math.Abs(points - vipPointsCurrent));
    }

    protected override void InitMenuScene()
    {
        (vipIsMember, vipLevel) = (Levels.GetPlayerIsVIPMember(), -1);
        // Both are set alike, so nothing is counted on opening. The level of -1 above makes
        // PopulateForPoints set emblem and flames afresh, yet without the sound, which needs an
        // earlier level above 0.
        vipPointsCurrent = vipPointsTarget = ProfileManager.Instance.VIP();
        foreach (var buff in uiBuffs)
            buff.Setup();

        buttonGetGems.SetManagedText(vipIsMember ? "VIP_ButtonText_GetGems" : "VIP_ButtonText_JoinNow");
        PopulateForPoints();
    }

    void PopulateForPoints()
    {
        var level = Levels.GetVIPLevel(vipPointsCurrent);
        // Level 0 lies below the first panel's level, so it locks them all.
        foreach (var buff in uiBuffs)
            buff.Populate(vipIsMember ? level : 0);

        uiMeter.Populate(vipIsMember, vipPointsCurrent);
        // This runs for each step of a count, but emblem and flames need a change only when the
        // level does.
        if (level == vipLevel)
            return;

        var emblem = Root.Need<UIImage>("Image: Level");
        emblem.AtlasSprite = Levels.GetVIPLevelAtlasSprite(level);
        if (vipLevel > 0 && level > vipLevel)
        {
            Audio.Post("Hud/Promote_Complete");
            emblem.PopUp(from: 2);
        }

        vipLevel = level;
        PlayFlameAnimation(level);
    }

    void PlayFlameAnimation(int level)
    {
        // Levels 2 to 6 have flames, named one lower: level 2 plays Flames01 and level 6 plays
        // Flames05. For the others the timeline is switched off.
        timelineFlames.Host.Active = level is >= FirstPanelLevel and < FirstPanelLevel + Panels;
        if (timelineFlames.Host.Active)
            timelineFlames.PlayRange($"Flames{level - 1:D2}");
    }

    /// <summary>The bar. The rows of its layout are the levels' bands, the lowest last.</summary>
    sealed class UIMeter
    {
        readonly UIImage uiImageBarFill;
        readonly UITextBlock uiTextBlockCurrent;
        readonly UIBorder uiBorderCurrent;

        /// <summary>For each level, the share of the bar at which it begins.</summary>
        readonly List<float> barMarkers = [];

        public UIMeter(SceneObject root)
        {
            uiImageBarFill = root.Need<UIImage>("Image: Bar Fill");
            uiTextBlockCurrent = root.Need<UITextBlock>("TextBlock: Current");
            uiBorderCurrent = root.Need<UIBorder>("Border: Current");
            var bands = root.Need<UIGrid>("Grid: Bar Layout").RowDefinitions.ConvertAll(row => row.Height.Value);
            // The sums run from the last row upwards. Rows of 4, 3, 2 and 1 give the markers 0.1,
            // 0.3, 0.6 and 1, so level 1 begins at 0.1.
            for (var count = 1; count <= bands.Count; count++)
                barMarkers.Add(bands[^count..].Sum() / bands.Sum());
        }

        public void Populate(bool isMember, int points)
        {
            uiImageBarFill.FillAmount = isMember ? FillOf(points) : 0;
            uiBorderCurrent.SetDrawn(isMember);
            uiTextBlockCurrent.Text = MenuMode_Helpers.FormatNumber(points);
        }

        /// <summary>
        /// Places the points between the marker of the level reached and that of the next. If level
        /// 2 begins at 100 points and level 3 at 300, then 150 points are a quarter of the way, and
        /// markers of 0.3 and 0.6 give 0.375. A level without info leaves the bar empty, and the
        /// last level fills it. The layout needs a row for each level that can be reached here.
        /// </summary>
        float FillOf(int points)
        {
            var level = Levels.GetVIPLevel(points);
            if (Levels.GetLevelInfo(level) is not { } reached)
                return 0;
            if (Levels.GetLevelInfo(level + 1) is not { } next)
                return 1;

            var share = (float)(points - reached.Points) / (next.Points - reached.Points);
            return float.Lerp(barMarkers[level - 1], barMarkers[level], share);
        }
    }

    /// <summary>The panel of one level.</summary>
    sealed class UIBuff
    {
        static readonly Colour ColourRibbonRedUnlocked = Colour.White;
        static readonly Colour ColourRibbonRedLocked = Colour.FromBytes(87, 12, 19);

        readonly SceneObject root;
        readonly int vipLevelTier;
        readonly UIImage uiImageState;
        readonly UIBorder uiBorderRibbon;
        readonly UIBorder? uiBorderRibbonL;

        public UIBuff(SceneObject root, int level)
        {
            (this.root, vipLevelTier) = (root, level);
            uiImageState = root.Need<UIImage>("Image: State");
            uiBorderRibbon = root.Need<UIBorder>("Border: Ribbon");
            // Not each panel has this second ribbon, so it may be null.
            uiBorderRibbonL = root.Below<UIBorder>("Border: Ribbon L");
            // The button is not in the screen's Buttons set, so its handlers are installed here
            // and not by Begin.
            new XUIButton(root.Need<UIButton>("Button: Info"), OnClickInfo, XUIButton.StateType.AnimateBorderColours)
                .InstallEventHandlers();
        }

        VIPManager.VIPLevelInfo? LevelInfo => Levels.GetLevelInfo(vipLevelTier);

        public void Setup()
        {
            root.Need<UITextBlock>("TextBlock: Cost").Text = MenuMode_Helpers.FormatNumber(LevelInfo?.Points ?? 0);
            root.Need<UITextBlock>("TextBlock: Prompt").Text = TextManager.Msg(LevelInfo?.Texts[0]);
        }

        public void Populate(int levelReached)
        {
            var unlocked = levelReached >= vipLevelTier;
            uiImageState.AtlasSprite = unlocked ? "Image_Tick" : "Icon_Padlock";
            uiBorderRibbon.VertexColour = unlocked ? ColourRibbonRedUnlocked : ColourRibbonRedLocked;
            uiBorderRibbonL.Alive?.VertexColour = uiBorderRibbon.VertexColour;
        }

        void OnClickInfo(UIControl control)
        {
            // The text itself picks the form it needs by its gap: a value of 1.5 is offered as
            // 1.5, as the whole number 1 and as the percentage 150.
            var tips = (LevelInfo?.Buffs ?? []).Where(buff => buff.TipText.Length > 0).Select(buff => TextManager.Msg(
                buff.TipText,
                ("<VALUEFLOAT>", MenuMode_Helpers.FormatFPNumber(buff.Value1)),
                ("<VALUEINT>", MenuMode_Helpers.FormatNumber((long)MathF.Floor(buff.Value1))),
                ("<VALUEINT100>", MenuMode_Helpers.FormatNumber((long)MathF.Floor(buff.Value1 * 100)))));
            // If no buff has a tip, the joined text is empty and no tip opens.
            if (string.Join("\n\n", tips) is [_, ..] text)
                ModalToolTipDialog.ShowTip(control, text);
        }
    }
}
