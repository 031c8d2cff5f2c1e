namespace Dravon;

/// <summary>The layouts of the home island, and the island that the front end shows.</summary>
public sealed partial class IslandManager : MonoSingletonAuto<IslandManager>
{
    /// <summary>The layout that the game uses; the other three are the player's saved ones.</summary>
    public const string DefaultLayoutKey = "layout0";

    const int LayoutCount = 4;

    static readonly string[] LayoutKeys = ["layout1", "layout2", "layout3"];

    // The player's choices until they are sent or dropped.
    Dictionary<string, string>? layoutThemes, layoutWeathers;

    bool buildingMoved;
    GridLocation movedBuildingStart, movedBuildingEnd;

    public MetaID MovedBuildingID { get; private set; } = MetaID.None;

    public (GridLocation Start, GridLocation End) MovedBuildingLocations => (movedBuildingStart, movedBuildingEnd);

    static MetaCard? ProfileIslandCard => ProfileManager.Instance.Cards(CardTypes.Island).FirstOrDefault();

    public static string DefaultIslandLayoutKey() => DefaultLayoutKey;

    public static string[] IslandLayoutKeys() => LayoutKeys;

    public static int LayoutIndexFromLayoutKey(string? layoutKey) =>
        layoutKey == DefaultLayoutKey ? 0 : Math.Max(Array.IndexOf(LayoutKeys, layoutKey), 0) + 1;

    public static string LayoutKeyFromLayoutIndex(int idx) =>
        LayoutKeys.ElementAtOrDefault(idx - 1) ?? DefaultLayoutKey;

    public static string LayoutKeyFromIslandCard(MetaCard? islandCard) =>
        LayoutKeyFromLayoutIndex(islandCard?.V is > 0 and < LayoutCount ? islandCard.V : 1);

    public static string ProfileLayoutKey() => LayoutKeyFromIslandCard(ProfileIslandCard);

    public static bool ProfileLayoutValid(string layoutKey) => new IslandCards(layoutKey, null, null).LayoutValid();

    /// <summary>
    /// Which set of routes on the island's path card is meant. The first saved layout shares the game's.
    /// </summary>
    public static int GetPierPathLayout(IslandCards? islandCards)
    {
        if (islandCards == null || islandCards.IsPvE || RBaseManager.Instance.AtRBase)
            return 0;

        var key = MapEditorManager.LayoutEditorOpen
            ? MapEditorManager.Instance.ActiveEditLayout
            : LayoutKeyFromIslandCard(islandCards.FirstCard(CardTypes.Island));
        return Math.Max(LayoutIndexFromLayoutKey(key) - 1, 0);
    }

    /// <summary>Replaces the choices that have not been sent.</summary>
    public Dictionary<string, string> LayoutThemesFromIslandCard(MetaCard? islandCard) =>
        layoutThemes = ByLayout(islandCard?.GenericStringA, ThemeManager.DefaultThemePVP());

    /// <summary>Replaces the choices that have not been sent.</summary>
    public Dictionary<string, string> LayoutWeathersFromIslandCard(MetaCard? islandCard) => layoutWeathers = ByLayout(
        islandCard?.GenericStringA2?.Select(ThemeManager.ValidateWeatherKey).ToArray(),
        ThemeManager.DefaultWeatherKey());

    public Dictionary<string, string> RefreshLayoutThemes(IslandCards islandCards) =>
        layoutThemes ?? LayoutThemesFromIslandCard(islandCards.FirstCard(CardTypes.Island));

    public Dictionary<string, string> RefreshLayoutWeathers(IslandCards islandCards) =>
        layoutWeathers ?? LayoutWeathersFromIslandCard(islandCards.FirstCard(CardTypes.Island));

    public string LayoutTheme(IslandCards islandCards, string layoutKey) => RefreshLayoutThemes(islandCards)[layoutKey];

    public string LayoutWeather(IslandCards islandCards, string layoutKey) =>
        RefreshLayoutWeathers(islandCards)[layoutKey];

    public string ThemeFromIslandCard(MetaCard? ic) => ic?.Type == CardTypes.Island
        ? LayoutThemesFromIslandCard(ic)[LayoutKeyFromIslandCard(ic)]
        : ThemeManager.DefaultThemePVP();

    public string WeatherFromIslandCard(MetaCard? ic) => ic?.Type == CardTypes.Island
        ? LayoutWeathersFromIslandCard(ic)[LayoutKeyFromIslandCard(ic)]
        : ThemeManager.DefaultWeatherKey();

    /// <param name="theme">The friendly id of the theme's attribute.</param>
    public void SelectLayoutTheme(IslandCards islandCards, string layoutKey, string theme) =>
        RefreshLayoutThemes(islandCards)[layoutKey] = ThemeManager.ThemeKeyFromAttribute(theme);

    public void SelectLayoutWeather(IslandCards islandCards, string layoutKey, string weatherFID) =>
        RefreshLayoutWeathers(islandCards)[layoutKey] = ThemeManager.WeatherKeyFromAttribute(weatherFID);

    public void CopyLayoutThemeAndWeather(IslandCards islandCards, string from, string to)
    {
        RefreshLayoutThemes(islandCards)[to] = LayoutTheme(islandCards, from);
        RefreshLayoutWeathers(islandCards)[to] = LayoutWeather(islandCards, from);
    }

    public void OnBuildingStartMove(MetaCard card) =>
        (buildingMoved, MovedBuildingID, movedBuildingStart) = (false, card.IID, card.Location);

    public void OnBuildingEndMove(MetaCard card)
    {
        buildingMoved = card.IID == MovedBuildingID;
        if (buildingMoved)
            movedBuildingEnd = card.Location;
    }

    /// <summary>True once for each completed move.</summary>
    public bool BuildingMoved()
    {
        var moved = buildingMoved;
        buildingMoved = false;
        return moved;
    }

    static Dictionary<string, string> ByLayout(string[]? stored, string usual)
    {
        var choices = LayoutKeys.ToDictionary(
            key => key, key => stored?.Length == LayoutCount ? stored[LayoutIndexFromLayoutKey(key)] : usual);
        choices[DefaultLayoutKey] = usual;
        return choices;
    }
}
