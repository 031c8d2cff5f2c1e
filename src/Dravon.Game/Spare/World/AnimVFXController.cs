/*
 * At the start the source names are hashed, and each step then compares or looks up by those
 * hashes. An entry driven by a state switches its target on or off; any other entry uses an
 * animator parameter to set the position of its target's clip player.
 */
namespace Dravon;

/// <summary>Shows, hides and scrubs effects by what an animator is doing.</summary>
public sealed class AnimVFXController : Script
{
    /// <summary>The clip whose length a parameter of 1 stands for.</summary>
    const string ScrubbedClip = "VessaTLANim";

    public List<VFXBehaviourController> Controllers = [];
    public Animator? Anim;

    /// <summary>The hash of the present state, in digits.</summary>
    public string AnimName => Anim == null ? "" : $"{Anim.Current().Name}";

    protected override void OnStarted()
    {
        foreach (var entry in Controllers)
            entry.ControlSourceNameHash = Animator.Hash(entry.ControlSourceName);
    }

    protected override void OnStep() => CheckForTrigger();

    public void CheckForTrigger()
    {
        if (Anim == null)
            return;

        var state = Anim.Current().Name;
        foreach (var entry in Controllers)
        {
            // The comparison runs from left to right: with ActiveOnAnim false, the target shows in
            // every state but the named one.
            if (entry.SourceType == VFXBehaviourController.ControlSourceType.Anim)
                entry.ControlTarget.Alive?.Active = state == entry.ControlSourceNameHash == entry.ActiveOnAnim;
            else if (entry.ControlTarget.Alive?.Get<ClipPlayer>().Alive is { } player)
                Scrub(player, Anim.GetFloat(entry.ControlSourceNameHash));
        }
    }

    static void Scrub(ClipPlayer player, float share)
    {
        if (player.DefaultState is not { } shown)
            return;

        (shown.Enabled, shown.Weight, shown.Speed) = (true, 1, 0);
        var states = player.States;
        // The length comes from the named clip, but the time is set on the default state: 0.5 of a
        // 4 second clip gives 2. Without that clip the time stays.
        for (var i = 0; i < states.Count; i++)
        {
            if (states[i].Name == ScrubbedClip)
                shown.Time = share * states[i].Length;
        }
    }
}
