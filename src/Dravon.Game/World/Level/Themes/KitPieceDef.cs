namespace Dravon;

/// <summary>The kinds of pieces that buildings are sorted into.</summary>
public static class KitPieceDef
{
    public enum Category { Undefined = -1, None, GuardPost, GuardTower, HQ, GunTurret, Wall }

    public static Attackable AttackableFromString(string? name) =>
        Enum.GetValues<Attackable>().FirstOrDefault(kind => kind.ToString() == name, Attackable.None);
}
