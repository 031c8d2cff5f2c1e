namespace Dravon.Server;

/// <summary>A cartel of invented captains, as it is without the player.</summary>
public sealed class InventedCartel
{
    internal const string Prefix = "cartel";

    const int MembersPerElder = 6;

    readonly Population world;

    internal InventedCartel(Population world, int number, Captain[] members)
    {
        (this.world, Number) = (world, number);
        Array.Sort(members, (a, b) => b.Number - a.Number);
        Members = members;
        foreach (var (place, member) in members.Index())
        {
            member.Cartel = this;
            member.Rank = place == 0 ? MetaCartelRank.Leader
                : place <= members.Length / MembersPerElder ? MetaCartelRank.Elder
                : MetaCartelRank.Member;
        }

        // The first is for beginners: open, asking nothing, and never full.
        var (rules, tunables, chance) = (world.Data.Population, world.Data.Tunables, world.ChanceFor("cartel", number));
        var step = Math.Max(tunables.CartelCreateMinTrophyStep, 1);
        Icon = 1 + chance.RandomInt(tunables.CartelNumIcons);
        Motto = rules.Mottos[chance.RandomInt(rules.Mottos.Length)];
        Access = number % 2 == 0 ? MetaCartel.Accessibility.AnyoneCanJoin : MetaCartel.Accessibility.InviteOnly;
        MinTrophies = number == 0
            ? 0
            : Math.Min(members[^1].TrophiesOn(world.Founded) / step * step, tunables.CartelCreateMaxPlayerTrophy);
    }

    public int Number { get; }

    public MetaID ID => field ??= new($"{Prefix}{Number}");

    public string Name =>
        field ??= world.NameOf(Number, world.Data.Population.CartelAdjectives, world.Data.Population.CartelNouns);

    public string Motto { get; }

    /// <summary>Counted from 1.</summary>
    public int Icon { get; }

    public MetaCartel.Accessibility Access { get; }

    public int MinTrophies { get; }

    /// <summary>The leader first, then the elders.</summary>
    public IReadOnlyList<Captain> Members { get; }

    public int Trophies => Members.Sum(member => member.Trophies);
}
