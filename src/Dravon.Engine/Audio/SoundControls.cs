namespace Dravon.Engine;

/// <summary>What the game has set for an event, or for one play of it.</summary>
sealed class SoundControls
{
    public float Volume { get; set; } = 1;

    public float Pitch { get; set; } = 1;

    public Dictionary<string, float> Parameters { get; } = [];

    public void Reset()
    {
        Volume = Pitch = 1;
        Parameters.Clear();
    }
}
