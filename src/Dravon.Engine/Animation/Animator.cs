namespace Dravon.Engine;

/// <summary>
/// Poses the bones below its object by a controller. Without one, every call does nothing and answers zero.
/// </summary>
public sealed partial class Animator : Animated
{
    Running? running;

    /// <summary>Another one starts afresh, parameters included.</summary>
    public AnimatorGraph? Controller { get; set; }

    public float Speed { get; set; } = 1;

    public bool Ready => ActiveAndEnabled && Controller != null;

    Running? Run
    {
        get
        {
            var controller = Controller.Alive;
            if (running?.Graph != controller || controller == null)
            {
                running = controller == null
                    ? null
                    : new Running(controller, new Rig(controller.Set, Host, RestOfBone));
                match = null;
            }

            return running;
        }
    }

    /// <summary>The id of a parameter, state or tag: the same in every run, and 0 only for "".</summary>
    public static int Hash(string name)
    {
        var hash = 2166136261;
        foreach (var letter in name)
            hash = (hash ^ letter) * 16777619;
        return name.Length == 0 ? 0 : hash == 0 ? 1 : (int)hash;
    }

    public void SetFloat(int id, float value)
    {
        if (Run is { } run && run.Graph.NumberOf(id) is >= 0 and var number && float.IsFinite(value))
            run.Parameters[number] = value;
    }

    public void SetInt(int id, int value) => SetFloat(id, value);

    public void SetBool(int id, bool value) => SetFloat(id, value ? 1 : 0);

    /// <summary>It stays set until a transition uses it.</summary>
    public void SetTrigger(int id) => SetFloat(id, 1);

    public void ResetTrigger(int id) => SetFloat(id, 0);

    public float GetFloat(int id) =>
        Run is { } run && run.Graph.NumberOf(id) is >= 0 and var number ? run.Parameters[number] : 0;

    public int GetInt(int id) => (int)GetFloat(id);

    public bool GetBool(int id) => GetFloat(id) != 0;

    public AnimatorState Current(int layer = 0) => LayerAt(layer)?.Current.Report ?? default;

    public AnimatorState Next(int layer = 0) => LayerAt(layer)?.Next.Report ?? default;

    /// <param name="state">The hash of its path or name; 0 for the present state.</param>
    /// <param name="layer">-1 for the first that has the state.</param>
    /// <param name="at">The share at which it begins.</param>
    public void Play(int state, int layer = -1, float at = 0) => CrossFade(state, 0, layer, at);

    /// <param name="share">How long the fade takes, as a share of the present state's length.</param>
    public void CrossFade(int state, float share, int layer = -1, float at = 0)
    {
        var layers = Run?.Layers ?? [];
        for (var i = 0; i < layers.Length; i++)
        {
            var play = layers[i];
            if ((layer < 0 || layer == i) && (state == 0 ? play.Current.State : play.Layer.Find(state)) is { } found)
            {
                play.Go(found, share * play.Current.Report.Length, at, interrupts: true);
                return;
            }
        }
    }

    private protected override void Animate(float seconds, List<ClipEvent> due)
    {
        (DeltaPosition, DeltaRotation) = (default, Quaternion.Identity);
        if (Run is not { Layers: [var first, ..] } run)
            return;

        run.Rig.FollowSkeleton();
        run.Pose.CopyFrom(run.Rig.Rest);
        foreach (var layer in run.Layers)
        {
            layer.Advance(float.IsFinite(Speed) ? seconds * Speed : 0, due);
            layer.ApplyTo(run.Pose);
        }

        for (var i = 0; i < run.Pose.Values.Length; i++)
        {
            if (run.Graph.ParameterOfValue[i] is >= 0 and var number)
                run.Parameters[number] = run.Pose.Values[i];
        }

        run.Rig.Write(run.Pose);
        MoveRoot(first);
        SolveIk(run);
    }

    private protected override void Deactivated()
    {
        running?.Restart();
        (match, look, leftHand, rightHand) = (null, default, default, default);
    }

    LayerPlay? LayerAt(int layer) => Run is { } run && (uint)layer < run.Layers.Length ? run.Layers[layer] : null;

    /// <summary>Calls a hook of the enabled scripts on the animator's object.</summary>
    void TellScripts(Action<Script, int> hook, int argument, string name)
    {
        var components = Host.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is Script { ActiveAndEnabled: true } script)
                script.Tell(hook, argument, name);
        }
    }

    /// <summary>All that belongs to one controller on this animator.</summary>
    sealed class Running
    {
        public Running(AnimatorGraph graph, Rig rig)
        {
            (Graph, Rig, Pose) = (graph, rig, new Pose(graph.Set));
            Parameters = new float[graph.Parameters.Length];
            Layers = [.. graph.Layers.Select(layer => new LayerPlay(layer, rig, Parameters))];
            Restart();
        }

        public AnimatorGraph Graph { get; }

        public Rig Rig { get; }

        public Pose Pose { get; }

        public float[] Parameters { get; }

        public LayerPlay[] Layers { get; }

        public void Restart()
        {
            for (var i = 0; i < Parameters.Length; i++)
                Parameters[i] = Graph.Parameters[i].Default;
            foreach (var layer in Layers)
                layer.Restart();
        }
    }
}
