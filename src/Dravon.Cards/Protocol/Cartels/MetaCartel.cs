/*
 * Holds a cartel's data in plain fields that may stay null, with a readable summary from ToString.
 */
namespace Dravon.Cards;

/// <summary>A cartel as others see it.</summary>
public sealed class MetaCartel
{
    public enum Accessibility { AnyoneCanJoin, InviteOnly }

    public MetaID? InternalID;
    public MetaUTF8String? Name, Motto;
    public int Icon;

    /// <summary>The message of the day.</summary>
    public MetaUTF8String? Motd;

    public Accessibility Access;
    public int NumMembers, Score, Trophies, MinLevel, MinTrophies, MaxVIPToken, IconLeagueCartel;
    public ServerTime? HaloCartel;

    /// <summary>
    /// Null members leave their place blank instead of failing. The halo date uses the current
    /// culture's short form, so the text varies between devices.
    /// </summary>
    public override string ToString() =>
        $"{Name}\n{Motto}\nIcon {Icon}\nMotd {Motd}\n{Access}\nNum Members {NumMembers}\nMinTrophies {MinTrophies}\n" +
        $"Trophies {Trophies}\nMax VIPToken {MaxVIPToken}\nLeague {IconLeagueCartel}\nHalo {HaloCartel?.Time:d}\n";
}
