/*
 * Switches the destructibles off at start, watches the clip, and switches them on when it ends,
 * after which the script disables itself.
 */
namespace Dravon;

/// <summary>The destructibles below it take no hits until the clip on its object has played.</summary>
public sealed class DestructibleAnim : Script
{
    Destructible[] destructibles = [];
    ClipState? clip;
    bool begun;

    protected override void OnStarted()
    {
        clip = Get<ClipPlayer>().Alive?.DefaultState;
        // Without a clip the script stops here and the destructibles stay as they were.
        Enabled = clip != null;
        if (clip == null)
            return;

        destructibles = Host.AllBelow<Destructible>(inactive: false);
        Switch(on: false);
    }

    protected override void OnStep()
    {
        // A clip that has not started looks the same as one that has finished; begun tells them
        // apart.
        if (clip is { Enabled: true } && clip.Time < clip.Length)
            begun = true;
        else if (begun)
            OnAnimEnded(Host);
    }

    public void OnAnimEnded(SceneObject animated)
    {
        // Calls about another object's animation are ignored.
        if (animated != Host)
            return;

        Switch(on: true);
        Enabled = false;
    }

    void Switch(bool on)
    {
        foreach (var destructible in destructibles)
            destructible.Alive?.Enabled = on;
    }
}
