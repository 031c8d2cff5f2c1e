using System.Text.Json.Serialization;

namespace Dravon.Cards;

public sealed partial class BuildingCardDefinition
{
    /// <summary>A range of attributes that is longer than this is a mistake in the data.</summary>
    const int HighestPackedLevel = 1000;

    [JsonInclude] readonly string[]? defaultAttributes = null;
    [JsonInclude] readonly string[]? validAttributes = null;
    [JsonInclude] readonly string[]? loadableAttributes = null;

    List<string>? resolvedValidAttributes;
    List<string>? resolvedLoadableAttributes;

    /// <summary>Unpacks ranges: "attributeTurRed_1:3" stands for the levels 1, 2 and 3.</summary>
    public static List<string> ResolvePackedAttributes(string[]? packed)
    {
        List<string> ids = [];
        foreach (var entry in packed ?? [])
        {
            if (!entry.Contains(':'))
                ids.Add(entry);
            if (!Pairs.TryParse(entry, out var first, out var last))
                continue;

            var prefix = first[..(first.LastIndexOf('_') + 1)];
            if (first.AsSpan(prefix.Length) is not [>= '0' and <= '9' and var digit, ..])
                continue;

            for (var level = digit - '0'; level <= Math.Min(last, HighestPackedLevel); level++)
                ids.Add($"{prefix}{level}");
        }

        return ids;
    }

    /// <summary>What a new building has loaded, by slot.</summary>
    public string[]? DefaultAttributes() => defaultAttributes ?? BaseDefinition().defaultAttributes;

    public int[]? DefaultAmmos() => DefaultAttributes()?.Select(_ => BuildingAmmo.Full).ToArray();

    public List<string>? ValidAttributes()
    {
        var holder = validAttributes != null ? this : BaseDefinition();
        return holder.validAttributes == null
            ? null
            : holder.resolvedValidAttributes ??= ResolvePackedAttributes(holder.validAttributes);
    }

    /// <summary>All valid ones, unless this level has a list of its own.</summary>
    public List<string> LoadableAttributes() => resolvedLoadableAttributes ??=
        loadableAttributes == null ? ValidAttributes() ?? [] : ResolvePackedAttributes(loadableAttributes);

    /// <summary>One slot for each spawner that a valid attribute can fill; else one if any of them is a buff.</summary>
    public int AttributeSlots()
    {
        var attributes = (ValidAttributes() ?? []).ConvertAll(Catalog.CardDefinition<AttributeCardDefinition>);
        var slots = SpawnerDeckToDataDeckMap().Keys
            .Count(spawner => attributes.Exists(valid => valid?.AttributeEnemyDeckMap()?.ContainsKey(spawner) == true));

        return slots == 0 && attributes.Exists(valid => valid?.Buff is { Length: > 0 }) ? 1 : slots;
    }
}
