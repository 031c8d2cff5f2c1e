/*
 * Adds up the seated attack and health of a bank's members and shows them as bars by colour and as
 * two totals. Bind comes first, then Begin sets the full length of the bars, and Show fills them
 * whenever the members change. Both go through Seated, so golden seats count alike in the limit
 * and in the bars.
 */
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

    /// <param name="golden">The number of golden seats.</param>
    public void Begin(int golden) => statPanel.Setup(
        Best(SquadCardDefinition.GetSeatedATK, golden), Best(SquadCardDefinition.GetSeatedHP, golden),
        onlyMaxOnAllValues: true, toolTipText: null);

    /// <param name="golden">So many of the first members have golden seats.</param>
    public void Show(List<MetaCard> members, int golden)
    {
        var attack = Seated(members, SquadCardDefinition.GetSeatedATK, golden);
        var health = Seated(members, SquadCardDefinition.GetSeatedHP, golden);
        statPanel.Populate(ByColour(members, attack), ByColour(members, health));
        uiTextBlockATK.Text = MenuMode_Helpers.FormatNumber((long)attack.Sum());
        uiTextBlockHP.Text = MenuMode_Helpers.FormatNumber((long)health.Sum());
    }

    public void Update() => statPanel.Update();

    /// <summary>
    /// The members are ranked by their figure without gold, and the first of them then take the
    /// golden seats. With one golden seat, only the highest is counted at its golden figure.
    /// </summary>
    static float Best(Func<MetaCard, bool, int> figure, int golden) => Seated(
        ProfileManager.Instance.SquadCards.OrderByDescending(member => figure(member, false))
            .Take(SquadManager.CardsPerBank),
        figure, golden).Sum();

    /// <summary>
    /// Golden seats come first: with golden at 2, places 0 and 1 in the list get the golden figure.
    /// </summary>
    static List<float> Seated(IEnumerable<MetaCard> members, Func<MetaCard, bool, int> figure, int golden) =>
        [.. members.Select((member, seat) => figure(member, seat < golden))];

    /// <summary>
    /// Members and figures are paired by index, so both lists must be in the same order.
    /// </summary>
    static Dictionary<DamageElement, float> ByColour(List<MetaCard> members, List<float> figures) =>
        members.Zip(figures).GroupBy(member => SquadCardDefinition.GetATKType(member.First))
            .ToDictionary(colour => colour.Key, colour => colour.Sum(member => member.Second));
}
