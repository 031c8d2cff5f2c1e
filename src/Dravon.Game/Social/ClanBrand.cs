namespace Dravon;

/// <summary>Marks a material that shows a cartel's emblem.</summary>
public sealed class ClanBrand : Script
{
    public int MatIndex;

    /// <summary>It shows the player's own emblem, not that of the island's owner.</summary>
    public bool SelfManaged;

    protected override void OnStarted()
    {
        if (SelfManaged)
            LevelBuilder.Instance.InstallPlayerClanEmblems(Host);
    }
}
