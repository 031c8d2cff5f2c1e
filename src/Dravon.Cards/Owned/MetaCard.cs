using System.Diagnostics.CodeAnalysis;
using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>One thing that a player owns: the id of its definition and its own values, timers and places.</summary>
/// <remarks>
/// The short fields are the keys on the wire, the properties say what they mean. Arrays are shared with whoever reads
/// them: who must not disturb the profile works on a copy.
/// </remarks>
[JsonConverter(typeof(MetaCardConverter))]
public partial class MetaCard
{
    /// <summary>The JSON text of the real card, when this one is only its wrapping.</summary>
    public string? J;

    public MetaID IID = MetaID.None;
    public int V;
    public int VU;
    public int VP;
    public int VE;
    public ServerTime? E;
    public long EV;
    public long EVU;
    public long EVB;
    public long EVI;
    public long EVP;
    public long EVE;
    public ServerTime? T;
    public int P;
    public int[]? U;
    public int S;

    /// <summary>Column, row, rotation and removed flag by layout; slot 0 is the live one.</summary>
    public int[]? X, Y, A, G;

    public ServerTime? CT;
    public float VS;
    public string[]? C;
    public int[]? CR;
    public string[]? R;
    public string[]? AF;
    public MetaID[]? AI;
    public int[]? AA;
    public ServerTime?[]? TS;
    public string[]? GSA;
    public string[]? GSA2;

    string fID = "";
    string? cardType;

    public MetaCard()
    {
    }

    /// <summary>A copy that can be changed without touching the original.</summary>
    public MetaCard(MetaCard pc)
    {
        IID = new MetaID(pc.IID.ID);
        fID = pc.fID;
        V = pc.V;
        VU = pc.VU;
        VP = pc.VP;
        VE = pc.VE;
        E = Copy(pc.E);
        EV = pc.EV;
        EVU = pc.EVU;
        EVB = pc.EVB;
        EVI = pc.EVI;
        EVP = pc.EVP;
        EVE = pc.EVE;
        T = Copy(pc.T);
        P = pc.P;
        U = pc.U?.ToArray();
        S = pc.S;
        X = pc.X?.ToArray();
        Y = pc.Y?.ToArray();
        A = pc.A?.ToArray();
        G = pc.G?.ToArray();
        CT = Copy(pc.CT);
        VS = pc.VS;
        C = pc.C?.ToArray();
        CR = pc.CR?.ToArray();
        R = pc.R?.ToArray();
        AF = pc.AF?.ToArray();
        AI = pc.AI?.ToArray();
        AA = pc.AA?.ToArray();
        TS = pc.TS == null ? null : Array.ConvertAll(pc.TS, Copy);
        GSA = pc.GSA?.ToArray();
        GSA2 = pc.GSA2?.ToArray();
    }

    /// <summary>The friendly id of the card's definition; a level-up changes it.</summary>
    public string FID
    {
        get => fID;
        set
        {
            fID = value;
            RefreshType();
        }
    }

    /// <summary>The amount of a commodity, a squad member's levels within its step, a barrack's active bank.</summary>
    public int Value { get => V; set => V = value; }

    /// <summary>How much of a commodity was ever spent.</summary>
    public int ValueUsed { get => VU; set => VU = value; }

    public int ValuePvP { get => VP; set => VP = value; }

    public int ValuePvE { get => VE; set => VE = value; }

    /// <summary>The start of the event that the event counters belong to.</summary>
    public ServerTime? EventTS { get => E; set => E = value; }

    public long ValueEvent { get => EV; set => EV = value; }

    public long ValueEventUsed { get => EVU; set => EVU = value; }

    public long ValueEventBuildings { get => EVB; set => EVB = value; }

    public long ValueEventIslands { get => EVI; set => EVI = value; }

    public long ValueEventPvP { get => EVP; set => EVP = value; }

    public long ValueEventPvE { get => EVE; set => EVE = value; }

    /// <summary>When the running construction, upgrade, research or promotion ends.</summary>
    public ServerTime? LevelUpTime { get => T; set => T = value; }

    public int PrestigeLevel { get => P; set => P = value; }

    /// <summary>A squad member's buffs; first entry: a barrack's gold squares, a booster's chosen boost.</summary>
    public int[]? Buffs { get => U; set => U = value; }

    public int SpinBuffIndex { get => S; set => S = value; }

    public ServerTime? LastCollectTime { get => CT; set => CT = value; }

    /// <summary>What a producer held when it was last collected; a squad member's stored levels.</summary>
    public float ValueStore { get => VS; set => VS = value; }

    /// <summary>Texts whose meaning the card type gives: quests done, a base's holder, land by layout.</summary>
    public string[]? Collection { get => C; set => C = value; }

    public int[]? CollectedRanks { get => CR; set => CR = value; }

    /// <summary>Rewards that wait to be collected.</summary>
    public string[]? Rewards { get => R; set => R = value; }

    /// <summary>The attributes loaded into a building, by slot.</summary>
    public string[]? AssignedFIDs { get => AF; set => AF = value; }

    /// <summary>The squad members of a barrack, in banks of four.</summary>
    public MetaID[]? AssignedIIDs { get => AI; set => AI = value; }

    /// <summary>The ammunition of each slot in percent.</summary>
    public int[]? AssignedAmmos { get => AA; set => AA = value; }

    /// <summary>Times whose slots the card type defines; a building's first is the end of its boost.</summary>
    public ServerTime?[]? TimeStamps { get => TS; set => TS = value; }

    /// <summary>An island's theme by layout.</summary>
    public string[]? GenericStringA { get => GSA; set => GSA = value; }

    /// <summary>An island's weather by layout.</summary>
    public string[]? GenericStringA2 { get => GSA2; set => GSA2 = value; }

    public int GridX { get => First(X); set => SetFirst(ref X, value); }

    public int GridY { get => First(Y); set => SetFirst(ref Y, value); }

    public int GridA { get => First(A); set => SetFirst(ref A, value); }

    public int GridG { get => First(G); set => SetFirst(ref G, value); }

    [MemberNotNullWhen(true, nameof(X))]
    public bool ValidPosition => X != null;

    [MemberNotNullWhen(true, nameof(T), nameof(LevelUpTime))]
    public bool ValidTimeTillUpgrade => T != null;

    [MemberNotNullWhen(true, nameof(CT), nameof(LastCollectTime))]
    public bool ValidLastCollectionTime => CT != null;

    public int BuffCount => U?.Length ?? 0;

    public bool GetRemoved() => (GridG & 1) != 0;

    public void SetRemoved(bool removed)
    {
        if (G is { Length: > 0 })
            G[0] = removed ? 1 : 0;
    }

    public void RefreshType() => cardType = null;

    /// <summary>The name of an enemy deck that was built for this card.</summary>
    public string TargetEnemyDeckName(string suffix) => $"{IID.ID ?? "?????"}__{suffix}";

    public override string ToString() => $"{fID}\nIntID = {IID}\n";

    static ServerTime? Copy(ServerTime? time) => time == null ? null : new ServerTime(time.Time);

    static int First(int[]? slots) => slots is [var first, ..] ? first : 0;

    static void SetFirst(ref int[]? slots, int value)
    {
        if (slots is { Length: > 0 })
            slots[0] = value;
        else
            slots = [value];
    }
}
