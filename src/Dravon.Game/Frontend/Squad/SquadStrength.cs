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

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    /// <param name="golden">The number of golden seats.</param>
    public void Begin(int golden) => statPanel.Setup(
        Best(Attack, golden, Tunables.GoldSquadAttackBoost), Best(Health, golden, Tunables.GoldSquadHPBoost),
        onlyMaxOnAllValues: true, toolTipText: null);

    /// <param name="golden">So many of the first members have golden seats.</param>
    public void Show(List<MetaCard> members, int golden)
    {
        var attack = Seated(members, Attack, golden, Tunables.GoldSquadAttackBoost);
        var health = Seated(members, Health, golden, Tunables.GoldSquadHPBoost);
        statPanel.Populate(ByColour(members, attack), ByColour(members, health));
        uiTextBlockATK.Text = MenuMode_Helpers.FormatNumber((long)attack.Sum());
        uiTextBlockHP.Text = MenuMode_Helpers.FormatNumber((long)health.Sum());
    }

    public void Update() => statPanel.Update();

    static float Attack(MetaCard member) => MathF.Floor(SquadCardDefinition.GetBoostedATK(member));

    static float Health(MetaCard member) => SquadCardDefinition.GetBoostedHP(member);

    static float Best(Func<MetaCard, float> figure, int golden, float boost) => Seated(
        ProfileManager.Instance.SquadCards.OrderByDescending(figure).Take(SquadManager.CardsPerBank), figure, golden,
        boost).Sum();

    static List<float> Seated(IEnumerable<MetaCard> members, Func<MetaCard, float> figure, int golden, float boost) =>
        [.. members.Select((member, seat) => MathF.Floor(figure(member) * (seat < golden ? boost : 1)))];

    static Dictionary<DamageElement, float> ByColour(List<MetaCard> members, List<float> figures) =>
        members.Zip(figures).GroupBy(member => SquadCardDefinition.GetATKType(member.First))
            .ToDictionary(colour => colour.Key, colour => colour.Sum(member => member.Second));
}
