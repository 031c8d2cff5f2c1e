namespace Dravon;

/// <summary>One enemy of a deck: its kind, its strength and its weapons.</summary>
public sealed partial class EnemyCard
{
    public string Name = "";
    public string AttributeFID = "";
    public float HPMax;
    public float DPSMax;
    public List<string> WeaponIDs = [];

    public string GetPrimaryWeaponID() => WeaponIDs.FirstOrDefault("");
}
