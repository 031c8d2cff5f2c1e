namespace Dravon.Server;

/// <summary>Reads what a player has entered about a cartel.</summary>
static class CartelForm
{
    /// <param name="ints">Icon, access and required trophies.</param>
    /// <returns>Null for what the game's form does not allow.</returns>
    public static CartelLedger.Charter? Read(string? name, string? motto, int[] ints, MetaConsts tunables) =>
        ints is [var icon and >= 1, var access, var trophies]
        && (icon <= tunables.CartelNumIcons || tunables.CartelNumIcons <= 0)
        && Enum.IsDefined((MetaCartel.Accessibility)access)
        && trophies >= tunables.CartelCreateMinPlayerTrophy && trophies <= tunables.CartelCreateMaxPlayerTrophy
        && name is { IsInvisible: false } && motto is { IsInvisible: false }
        && name.FitsField(tunables.CartelMaxNameLength) && motto.FitsField(tunables.CartelMaxMottoLength)
            ? new(name.Trim(), motto.Trim(), icon, (MetaCartel.Accessibility)access, trophies)
            : null;
}
