/*
 * Reads the weathers from the tunables and keeps the key of the one selected. Lookups by attribute
 * or key go through FindWeather. SelectWeather stores a key that has been validated, and
 * SelectedWeatherType looks its type up afresh at each call.
 */
namespace Dravon;

// The first weather of the tunables stands in for any that is not known.
public sealed partial class ThemeManager
{
    /// <param name="Type">The name of a lighting mode.</param>
    readonly record struct Weather(string Attribute, string Key, string Type);

    string selectedWeatherKey = "";

    /// <summary>
    /// "attributeWeatherFOG_0:Mist" would give that attribute, the key "FOG" and the type "Mist";
    /// an entry without a colon is dropped. The query runs anew whenever it is enumerated.
    /// </summary>
    static IEnumerable<Weather> Weathers =>
        from entry in Tunables.WeatherAttributeMap
        let parts = entry.Split(':')
        where parts.Length > 1
        let key = parts[0].Replace("attributeWeather", "", StringComparison.Ordinal)
            .Replace("_0", "", StringComparison.Ordinal)
        select new Weather(parts[0], key, parts[1]);

    public static List<string> WeatherAttributes() => [.. Weathers.Select(weather => weather.Attribute)];

    public static string WeatherKeyFromAttribute(string attribute) =>
        FindWeather(weather => weather.Attribute == attribute).Key;

    public static string WeatherTypeFromAttribute(string attribute) =>
        FindWeather(weather => weather.Attribute == attribute).Type;

    public static string WeatherTypeFromKey(string weatherKey) =>
        FindWeather(weather => weather.Key == weatherKey).Type;

    public static bool WeatherAttributeHeld(string friendlyID) => IsHeld(friendlyID, WeatherAttributes());

    public static string DefaultWeatherKey() => FindWeather(_ => true).Key;

    public static string ValidateWeatherKey(string? weatherKey) =>
        FindWeather(weather => weather.Key == weatherKey).Key;

    public void SelectWeather(string? weatherKey) => selectedWeatherKey = ValidateWeatherKey(weatherKey);

    public string SelectedWeatherKey() => selectedWeatherKey;

    public string SelectedWeatherType() => WeatherTypeFromKey(selectedWeatherKey);

    /// <summary>
    /// The whole list follows the matches, so the first match wins and otherwise the first weather.
    /// Only an empty list yields the blank one, whose strings are empty rather than null.
    /// </summary>
    static Weather FindWeather(Func<Weather, bool> test) =>
        Weathers.Where(test).Concat(Weathers).FirstOrDefault(new Weather("", "", ""));
}
