namespace Dravon.Cards;

/// <summary>One raid by or on the player. Name, cartel and standing are the opponent's.</summary>
public sealed class MetaBattleLog
{
    public const int NoPier = -1;

    /// <summary>Only entries of version 1 are shown.</summary>
    public int Version;

    /// <summary>The player was the attacker.</summary>
    public bool Attack;

    public ServerTime? TimeStamp;
    public MetaUTF8String? Name;
    public MetaID? ProfileID;
    public bool Revenged;
    public MetaUTF8String? CartelName;
    public MetaID? CartelUID;
    public int Icon, Trophies, WinTrophy2;

    /// <summary>Loot from producers and from stores, as "G:n;O:n;E:n".</summary>
    public string? WinProd2, WinStore2;

    public int PercentComplete2, MaxPier;

    /// <summary>Counted from 0; <see cref="NoPier"/> if the player has closed the game during the raid.</summary>
    public int PierAttacked;

    /// <summary>100 when the headquarters fell.</summary>
    public int HQWin;

    public bool Defeated;

    /// <summary>The attacking squad: friendly ids, each with an optional count, joined by ";".</summary>
    public string? SquadCards;

    public int LeagueLevel, VIPPoints;

    public override string ToString() =>
        $"TimeStamp {TimeStamp}\nDefeated {Defeated}\nName {Name}\nCartelName {CartelName}\nCartelUID {CartelUID}\n" +
        $"Icon {Icon}\nTrophies {Trophies}\nWinTrophy {WinTrophy2}\nWinProd {WinProd2}\nWinStore {WinStore2}\n" +
        $"PercentComplete {PercentComplete2}\nSquadCards {SquadCards}\n";
}
