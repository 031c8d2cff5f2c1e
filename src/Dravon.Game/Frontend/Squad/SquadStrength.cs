namespace Dravon;

/// <summary>A bank's attack and health, as bars that the player's four best members would fill.</summary>
sealed class SquadStrength
{
    readonly XUIStatPanel statPanel = new();
    UITextBlock uiTextBlockATK = null!, uiTextBlockHP = null!;

    public void Bind(SceneObject root)
    {
        statPanel.Bind(root.Need<UIElement>("StatPanel"));
        uiTextBlockATK = root.Need<UITextBlock>("TextBlock: Total ATK");
        uiTextBlockHP = root.Need<UITextBlock>("TextBlock: Total HP");
    }

    public void Begin() => statPanel.Setup(Best(Attack), Best(Health), onlyMaxOnAllValues: true, toolTipText: null);

    public void Show(List<MetaCard> members)
    {
        statPanel.Populate(ByColour(members, Attack), ByColour(members, Health));
        uiTextBlockATK.Text = MenuMode_Helpers.FormatNumber((long)members.Sum(Attack));
        uiTextBlockHP.Text = MenuMode_Helpers.FormatNumber((long)members.Sum(Health));
    }

    public void Update() => statPanel.Update();

    static float Attack(MetaCard member) => MathF.Floor(SquadCardDefinition.GetBoostedATK(member));

    static float Health(MetaCard member) => SquadCardDefinition.GetBoostedHP(member);

    static float Best(Func<MetaCard, float> figure) =>
        ProfileManager.Instance.SquadCards.Select(figure).OrderDescending().Take(SquadManager.CardsPerBank).Sum();

    static Dictionary<DamageElement, float> ByColour(List<MetaCard> members, Func<MetaCard, float> figure) =>
        members.GroupBy(member => SquadCardDefinition.GetATKType(member))
            .ToDictionary(colour => colour.Key, colour => colour.Sum(figure));
}
