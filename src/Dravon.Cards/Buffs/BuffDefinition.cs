namespace Dravon.Cards;

/// <summary>A named set of changes to stats and damage; entry i of its three lists belongs together.</summary>
public sealed class BuffDefinition
{
    public string FriendlyID = "";

    /// <summary>What "[0]", "[1]" and so on stand for, unless whoever equips the buff brings other values.</summary>
    public float[]? Values;

    public string[]? ModifyStat;
    public string[]? Condition;
    public string[]? Effect;

    /// <summary>The attributes that a building has while this is its boost.</summary>
    public string[]? ProxyAttributes;

    /// <summary>The hash of each entry of <see cref="ModifyStat"/>.</summary>
    public int[] StatHashes => field ??= Array.ConvertAll(ModifyStat ?? [], Stats.Hash);

    public void AfterRead()
    {
        FriendlyID = GlobalStringCache.String(FriendlyID, typeof(BuffDefinition), nameof(FriendlyID));
        GlobalStringCache.Strings(ModifyStat, typeof(BuffDefinition), nameof(ModifyStat));
        GlobalStringCache.Strings(Condition, typeof(BuffDefinition), nameof(Condition));
        GlobalStringCache.Strings(Effect, typeof(BuffDefinition), nameof(Effect));
    }
}
