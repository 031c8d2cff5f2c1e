namespace Dravon.Engine;

/// <summary>A component that poses bones between the steps and the late steps.</summary>
public abstract class Animated : Component
{
    static readonly List<Animated> Running = [];

    private protected Dictionary<Transform, BonePose> RestOfBone => field ??= [];

    internal static void AnimateAll()
    {
        using var all = new Scratch<Animated>();
        using var due = new Scratch<ClipEvent>();
        all.List.AddRange(Running);
        foreach (var animated in all.List)
        {
            try
            {
                due.List.Clear();
                if (animated.ActiveAndEnabled)
                    animated.Animate(Clock.Delta, due.List);
                foreach (var clipEvent in due.List)
                    clipEvent.Send(animated.Host);
            }
            catch (Exception failure)
            {
                Log.Error($"{animated}: animation", failure);
            }
        }
    }

    /// <param name="due">Takes the events that are to be sent once the pose stands.</param>
    private protected abstract void Animate(float seconds, List<ClipEvent> due);

    private protected override void Switched(bool on)
    {
        if (on)
            Running.Add(this);
        else
            Running.Remove(this);
    }
}
