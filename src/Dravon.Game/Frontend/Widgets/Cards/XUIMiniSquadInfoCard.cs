namespace Dravon;

/// <summary>A squad member's tile with rank, attack and health beside it, and what a step would change.</summary>
public sealed class XUIMiniSquadInfoCard
{
    readonly XUIMiniSquadCard squadCard = new();
    SceneObject? goObject;
    UIImage? uiImageATK;
    UITextBlock? uiTextBlockRank, uiTextBlockATK, uiTextBlockATKDelta, uiTextBlockHP, uiTextBlockHPDelta;

    public SceneObject CreateAndBind()
    {
        var card = MenuControllerAssets.Instance.UiPrefabs.PrefabMiniSquadInfoCard!.Copy();
        Bind(card);
        return card;
    }

    public void Bind(SceneObject goParent)
    {
        goObject = goParent;
        foreach (var link in goParent.AllBelow<PrefabLink>())
            link.Initialise();

        squadCard.Bind(goParent.Need("UI Small Squad Card"));
        uiImageATK = goParent.Need<UIImage>("Image: ATK");
        uiTextBlockRank = goParent.Need<UITextBlock>("TextBlock: Rank");
        uiTextBlockATK = goParent.Need<UITextBlock>("TextBlock: ATK");
        uiTextBlockATKDelta = goParent.Need<UITextBlock>("TextBlock: ATK Delta");
        uiTextBlockHP = goParent.Need<UITextBlock>("TextBlock: HP");
        uiTextBlockHPDelta = goParent.Need<UITextBlock>("TextBlock: HP Delta");
    }

    public void Populate(MetaID internalID) => Populate(ProfileManager.Instance.FindCard(internalID));

    /// <summary>Anything but a squad member leaves it as it is. The deltas are emptied.</summary>
    public void Populate(MetaCard? card)
    {
        if (CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(card?.FID) is not { } step)
            return;

        squadCard.Populate(card, showRank: true, showATK: false, showPrestige: true);
        var stats = SquadCardDefinition.GetUIStats(card!);
        MenuMode_Helpers.GetDamageSpriteAndColour(stats.Colour, out var sprite, out _);
        uiImageATK.Alive?.AtlasSprite = sprite;
        uiTextBlockRank.Alive?.Text = MenuMode_Helpers.GetRankName(stats.Rank, SquadCardDefinition.GetMaxRank(step));
        uiTextBlockHP.Alive?.Text = MenuMode_Helpers.FormatNumber(stats.HitPoints);
        uiTextBlockATK.Alive?.Text = MenuMode_Helpers.FormatNumber((long)MathF.Floor(stats.Attack));
        SetDeltaText("", "");
    }

    public void SetDeltaText(string hpDelta, string atkDelta)
    {
        uiTextBlockHPDelta.Alive?.Text = hpDelta;
        uiTextBlockATKDelta.Alive?.Text = atkDelta;
    }

    public void CleanUp() => squadCard.CleanUp();

    public SceneObject? GetObject() => goObject;

    public bool GetIsActive() => goObject != null && goObject.ActiveInHierarchy;

    public void SetActive(bool state) => goObject.Alive?.Active = state;

    public void SetVisibility(UIElement.VisibilityType visibility) =>
        goObject.Alive?.Get<UIElement>().Alive?.Visibility = visibility;
}
