namespace Dravon;

/// <summary>The large card of rewards and previews, with its figures and a live model.</summary>
/// <remarks>Its dialog binds it, populates it, updates it in every step, and cleans it up when it closes.</remarks>
public sealed partial class XUIFullScreenCard
{
    const float DescriptionMargin = 10;

    /// <summary>In units a second.</summary>
    const float AutoScrollSpeed = 10;

    static readonly (CardRarity Rarity, string Name)[] Frames =
    [
        (CardRarity.Common, "Common"), (CardRarity.Rare, "Rare"), (CardRarity.Epic, "Epic"),
        (CardRarity.Legendary, "Legendary"), (CardRarity.SuperLegendary, "Super Legendary"),
    ];

    readonly Stack<CardStackItem> cardStack = [];
    CardStackItem? current;
    SceneObject? goCardRoot;
    UITextBlock? uiTextBlockDescription;
    UIScrollViewer? uiScrollViewerDescription;
    bool autoScrollUp;

    /// <summary>Says that a member who is there already becomes medals.</summary>
    public static string DoubleOf(string member) =>
        TextManager.Msg("CARD_Double", ("<NAME>", CardDefinitionManager.TitleOf(FriendlyIDs.Base(member))));

    /// <summary>A member's skill in words, with its figures; empty for one without.</summary>
    public static string SkillText(string? skillID)
    {
        if (SquadSkillManager.Instance.GetSkillDef(skillID) is not { } skill)
            return "";

        var text = TextManager.Msg(
            $"SKILLDESC_{skillID}", ("<ATKSCALE>", $"{skill.AttackScale:G7}"), ("<ATKCOUNT>", skill.Uses));
        foreach (var (index, value) in skill.BuffValues.Index())
            text = text.Replace($"<BUFF{index}>", $"{value:G7}");

        return text;
    }

    /// <summary>One step of moving a text that is too tall for its viewer slowly up and down.</summary>
    /// <returns>The direction for the next step.</returns>
    public static bool AutoScrollPanel(UIElement? contents, UIScrollViewer? viewer, float margin, bool direction)
    {
        if (contents == null || viewer == null)
            return direction;

        viewer.Get<UICollisionPlane>().Alive?.Enabled = false;
        var overflow = viewer.RenderSize.Height - contents.DesiredSize.Height - margin;
        if (overflow >= 0)
            return direction;

        var end = direction ? overflow - margin : margin;
        var y = Maths.MoveTowards(viewer.GetTargetPosition().Y, end, AutoScrollSpeed * Clock.Delta);
        viewer.ScrollPosition = new(0, y);
        viewer.SetFocusPosition(new(0, y, 0));
        return y == end ? !direction : direction;
    }

    public void Bind(SceneObject goRoot) => Bind(goRoot, goRoot.Need("PF_Card_00"));

    /// <param name="goRoot">Holds a FullCardView.</param>
    /// <param name="goCardRoot">A FullCard.</param>
    public void Bind(SceneObject goRoot, SceneObject goCardRoot)
    {
        this.goCardRoot = goCardRoot;
        uiTextBlockDescription = goCardRoot.Need<UITextBlock>("TextBlock: Description");
        uiScrollViewerDescription = goCardRoot.Need<UIScrollViewer>("ScrollViewer: Description");
        BindCount(goCardRoot);
        BindModel(goRoot, goCardRoot);
    }

    public SceneObject? GetCardRoot() => goCardRoot;

    /// <summary>Does nothing for a card without a definition.</summary>
    /// <param name="cardCountOld">The level before a reward, from which it counts up; negative for no bar.</param>
    /// <param name="showCountPrompt">Says so if the member is new, or ready for promotion.</param>
    public void Populate(MetaCard card, int cardCountOld, int cardCountNew, bool showCountPrompt)
    {
        if (goCardRoot == null || CardDefinitionManager.Instance.CardDefinition(card.FID) is not { } definition)
            return;

        (current, animationTime) = (new(card, cardCountOld, cardCountNew, showCountPrompt), Stopped);
        if (definition is CommodityCardDefinition goods)
            ShowGoods(card, goods);
        else if (definition is SquadCardDefinition step)
            ShowMember(current, step);

        Audio.Post("Hud/Display_Card");
    }

    /// <summary>Shows another card over the present one, to which <see cref="Pop"/> comes back.</summary>
    public void Push(MetaCard card, int cardCount)
    {
        if (current != null)
            cardStack.Push(current);

        Clear();
        Populate(card, cardCount, -1, showCountPrompt: true);
    }

    /// <returns>False if there is no card to come back to.</returns>
    public bool Pop()
    {
        if (!cardStack.TryPop(out var below))
            return false;

        Clear();
        Populate(below.Card, below.CountOld, below.CountNew, below.ShowCountPrompt);
        return true;
    }

    public void CleanUp()
    {
        cardStack.Clear();
        Clear();
    }

    public void AutoScrollDescription() => autoScrollUp =
        AutoScrollPanel(uiTextBlockDescription, uiScrollViewerDescription, DescriptionMargin, autoScrollUp);

    public void ShowHP(int hp) => ShowRow("HP", MenuMode_Helpers.FormatNumber(hp));

    public void HideHP() => ShowRow("HP", text: null);

    public void ShowAttack(string sprite, float value)
    {
        Part<UIImage>("Image: Attack").AtlasSprite = sprite;
        ShowRow("Attack", MenuMode_Helpers.FormatNumber((long)MathF.Floor(value)));
    }

    public void HideAttack() => ShowRow("Attack", text: null);

    /// <param name="maxLevel">Negative for the level alone.</param>
    public void ShowLevel(int level, int maxLevel) => ShowRow(
        "Level", maxLevel < 0 ? MenuMode_Helpers.FormatNumber(level) : XUIMiniSquadCard.LevelText(level, maxLevel));

    public void HideLevel() => ShowRow("Level", text: null);

    /// <summary>The top rank is a star.</summary>
    public void ShowRank(int rank, int maxRank)
    {
        Part<UIGrid>("Grid: Rarity").SetShown(true);
        Part<UIImage>("Image: Rank").SetDrawn(rank == maxRank);
        Part<UITextBlock>("TextBlock:Rank").Text = rank == maxRank ? "" : $"{rank}";
    }

    public void HideRank() => Part<UIGrid>("Grid: Rarity").SetShown(false);

    public void ShowCommodity(string commodityType, int commodityValue)
    {
        Part<UIImage>("Image: Commodity").AtlasSprite = commodityType;
        ShowRow("Commodity", MenuMode_Helpers.FormatNumber(commodityValue));
    }

    public void HideCommodity() => ShowRow("Commodity", text: null);

    T Part<T>(string name) where T : Component => goCardRoot!.Need<T>(name);

    void Clear()
    {
        (current, animationTime) = (null, Stopped);
        ReleaseModel();
    }

    /// <param name="text">Null takes the row away.</param>
    void ShowRow(string name, string? text)
    {
        Part<UITextBlock>($"TextBlock: {name}").Text = text ?? "";
        Part<UIGrid>($"Grid: {name}").SetShown(text != null);
    }

    void ShowFace(CardRarity rarity, string header, string name, string number, string description)
    {
        foreach (var frame in Frames)
            goCardRoot!.Need(frame.Name).Active = frame.Rarity == rarity;

        Part<UITextBlock>("TextBlock: Headertext").Text = header;
        Part<UITextBlock>("TextBlock: Name").Text = name;
        Part<UITextBlock>("TextBlock: CardNumber").Text = number;
        uiTextBlockDescription.Alive?.Text = description;
        HideHP();
        HideAttack();
        HideLevel();
        HideCommodity();
        HideRank();
        HideCardCount();
    }

    void ShowGoods(MetaCard card, CommodityCardDefinition goods)
    {
        Part<UITextBlock>("TextBlock: Double").Text = card.AssignedFIDs is [var member]
            ? DoubleOf(member)
            : "";
        ShowFace(CardRarity.Common, TextManager.Msg(card.FID), name: "", number: "", description: "");
        ShowCommodity(card.FID, card.Value);
        ShowGoodsModel(goods);
    }

    void ShowMember(CardStackItem shown, SquadCardDefinition step)
    {
        var (card, before, after, prompt) = shown;
        var stats = SquadCardDefinition.GetUIStats(card);
        var (maxLevel, maxRank) = (SquadCardDefinition.GetMaxLevel(step), SquadCardDefinition.GetMaxRank(step));
        var counted = before >= 0 && after >= before;
        var gained = counted && after > before;

        ShowFace(
            CardDefinitionManager.Instance.GetRarity(card.FID, CardRarity.Common), header: "",
            CardDefinitionManager.TitleOf(stats.BaseID), TextManager.Msg($"CNUMBER_{stats.BaseID}"),
            gained ? "" : SkillText(card.Skill));
        ShowRank(stats.Rank, maxRank);
        if (counted)
            ShowCardCount(before, after, prompt, maxLevel);
        else
            ShowLevel(stats.Level, maxLevel);

        if (!gained)
        {
            MenuMode_Helpers.GetDamageSpriteAndColour(stats.Colour, out var sprite, out _);
            ShowHP(stats.HitPoints);
            ShowAttack(sprite, stats.Attack);
        }

        ShowMemberModel(card, step, stats.Colour);
    }

    sealed record CardStackItem(MetaCard Card, int CountOld, int CountNew, bool ShowCountPrompt);
}
