namespace Dravon;

/// <summary>How many of a building's defenders must still fall until it does.</summary>
/// <remarks>More may stand there: those who have taken the place of the fallen go home with their building.</remarks>
public sealed class DefenderCount
{
    int reinforcements, fallen;

    /// <summary>Without reinforcements, which bring health of their own.</summary>
    public int AtFirst { get; private set; }

    public int Left => Math.Max(0, AtFirst + reinforcements - fallen);

    public void Begin(int defenders) => (AtFirst, reinforcements, fallen) = (defenders, 0, 0);

    public void Reinforce(int defenders) => reinforcements += defenders;

    public void Fall() => fallen++;
}
