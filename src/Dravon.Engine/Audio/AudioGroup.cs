namespace Dravon.Engine;

/// <summary>Sounds that are turned down, slowed, paused or stopped together, with those of the groups below.</summary>
public sealed class AudioGroup
{
    internal AudioGroup(string name) => Name = name;

    public string Name { get; }

    /// <summary>What posting the volume action sets.</summary>
    public float Volume { get; set; } = 1;

    /// <summary>A second factor beside <see cref="Volume"/>, so that two owners do not undo each other.</summary>
    public float VolumeProperty { get; set; } = 1;

    public float Pitch { get; set; } = 1;

    public bool Paused { get; set; }

    internal AudioGroup? Parent { get; set; }

    /// <summary>Its level in the mix as the sound files give it, which the game does not touch.</summary>
    internal float Level { get; set; } = 1;

    public void Stop() => Audio.Post(Name, action: AudioAction.Stop);

    internal bool Holds(AudioGroup? group) => group != null && (group == this || Holds(group.Parent));
}
