namespace Dravon;

/// <summary>The kinds of raid, spelled as the mission file spells them.</summary>
public enum MetaMissionType
{
    None,

    /// <summary>A cartel wears down one boss together.</summary>
    bossHealth,
}
