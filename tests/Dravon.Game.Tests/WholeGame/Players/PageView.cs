using System.Text.RegularExpressions;

namespace Dravon.Game.Tests;

/// <summary>
/// What a player reads off the screen while looking at it for some seconds: texts, pictures, and which buttons answer.
/// </summary>
sealed partial class PageView
{
    const int Looks = 8, NamesInAPlace = 5;
    const float SecondsBetweenLooks = 1.3f;

    /// <summary>How often each thing was there, at least and at most: some take turns in the same place.</summary>
    readonly Dictionary<string, (int Least, int Most)> things = [];

    /// <param name="apartFrom">The names of roots that do not belong to the page.</param>
    public PageView(PlayedGame game, IReadOnlySet<string> apartFrom)
    {
        for (var look = 0; look < Looks; look++)
        {
            game.Driver.Wait(SecondsBetweenLooks);
            var seen = Read(apartFrom).CountBy(thing => thing).ToDictionary();
            foreach (var thing in things.Keys.Union(seen.Keys).ToList())
            {
                var count = seen.GetValueOrDefault(thing);
                var (least, most) = things.GetValueOrDefault(thing, (look == 0 ? count : 0, count));
                things[thing] = (Math.Min(least, count), Math.Max(most, count));
            }
        }
    }

    /// <summary>What was always there more often than it ever was in the other view.</summary>
    public IEnumerable<string> Beyond(PageView other) =>
        from thing in things
        where thing.Value.Least > other.things.GetValueOrDefault(thing.Key).Most
        select thing.Key;

    static IEnumerable<string> Read(IReadOnlySet<string> apartFrom) =>
        from element in SceneObject.All<UIElement>(inactive: false)
        where element.ActiveAndEnabled && element.Root != null && !apartFrom.Contains(element.Root.Name)
            && element.GetIsVisibleInHierarchy()
        let shown = Describe(element)
        where shown != null
        select $"{element.Root!.Name} > {Passing().Replace(PlaceOf(element), "")}: {shown}";

    /// <summary>Running times, and the numbers that tell copies apart.</summary>
    [GeneratedRegex(@"\d+ ?(d|h|m|s|days?|hours?|mins?|secs?|hrs?)\b|\d+:\d\d(:\d\d)?|(?<=\)|empty_)\d+")]
    private static partial Regex Passing();

    static string? Describe(UIElement element) => element switch
    {
        UITextBlock { Text.Length: > 0 } text => $"\"{Passing().Replace(text.Text, "#$1")}\" in {Hex(text.FontColour)}",
        UISystemText { Text.Length: > 0 } text => $"\"{Passing().Replace(text.Text, "#$1")}\"",
        UIImage { ImageMaterial: { } material, Type: UIImage.ImageType.Material } => Passing().Replace(material.Name, "#"),
        UIImage { AtlasSprite.Length: > 0 } image => $"{image.AtlasSprite} in {Hex(image.TintColour)}",
        UIBorder { AtlasSprite.Length: > 0 } border => border.AtlasSprite.Replace(" down", ""),
        UIButton button => button.IgnoresTouches ? "off" : "on",
        _ => null,
    };

    static string Hex(Colour colour) =>
        $"#{(int)(colour.R * 255):x2}{(int)(colour.G * 255):x2}{(int)(colour.B * 255):x2}";

    static string PlaceOf(UIElement element)
    {
        List<string> names = [];
        for (var place = element.Transform;
            place != null && place != element.Root!.Transform && names.Count < NamesInAPlace;
            place = place.Parent)
            names.Insert(0, place.Host.Name);

        return string.Join('/', names);
    }
}
