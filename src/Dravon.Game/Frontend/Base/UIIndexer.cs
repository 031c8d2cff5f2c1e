namespace Dravon;

/// <summary>Tells which pier a tapped object belongs to.</summary>
public sealed partial class UIIndexer : Script
{
    public int PierID;
    public int PierNumberUI;
}
