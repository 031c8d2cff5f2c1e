namespace Dravon.Server;

/// <summary>Keeps the theme and the weather of each layout, and which saved layout is in use.</summary>
sealed class SetIslandData : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.Ints is not [var layout] || !Layouts.Exists(layout)
            || request.Record<string[]>(0) is not { Length: Layouts.Count } themes
            || request.Record<string[]>(1) is not { Length: Layouts.Count } weathers
            || profile.Context.Cards(CardTypes.Island) is not [var island, ..])
        {
            reply.Fail();
            return;
        }

        var tunables = profile.Data.Tunables;
        var ownThemes = Held(tunables.ThemeAttributes, profile);
        var ownWeathers = Held(tunables.WeatherAttributeMap, profile)
            .ConvertAll(Pairs.Value);
        if (!Array.TrueForAll(themes, key => ownThemes.Contains($"attributeTheme{key}_0"))
            || !Array.TrueForAll(weathers, ownWeathers.Contains))
        {
            reply.Refuse(Refusals.Locked);
            reply.Resend(island.IID);
            return;
        }

        (island.Value, island.GenericStringA, island.GenericStringA2) = (Math.Max(layout, 1), themes, weathers);
    }

    /// <summary>The first of a list is free for all, the others need their attribute.</summary>
    static List<string> Held(List<string> entries, PlayerProfile profile) =>
        [.. entries.Where((entry, index) => index == 0 || profile.FindByFID(Pairs.Name(entry)) != null)];
}
