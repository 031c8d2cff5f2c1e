namespace Dravon.Engine;

/// <summary>
/// A controller: parameters, and layers of states with the transitions between them. Animators share it.
/// </summary>
public sealed class AnimatorGraph : EngineObject
{
    readonly Dictionary<int, int> numberById = [];

    internal AnimatorGraph(List<Parameter> parameters, List<Layer> layers)
    {
        (Parameters, Layers) = ([.. parameters], [.. layers]);
        for (var i = 0; i < Parameters.Length; i++)
            numberById[Animator.Hash(Parameters[i].Name)] = i;

        var clips = layers.SelectMany(layer => layer.States).SelectMany(state => state.Motion.Clips).ToList();
        clips.AddRange([.. clips.Select(clip => clip.Reference).OfType<Clip>()]);
        Set = new ClipSet(clips, layers.Exists(layer => layer.Ik) ? Limbs.Bones : []);
        ParameterOfValue =
            [.. Set.Values.Select(value => value.Component == null ? NumberOf(Animator.Hash(value.Member)) : -1)];
    }

    internal enum ParameterKind
    {
        Float,
        Int,
        Bool,
        Trigger,
    }

    internal Parameter[] Parameters { get; }

    internal Layer[] Layers { get; }

    internal ClipSet Set { get; }

    /// <summary>For each value of the set, the parameter it drives, or -1.</summary>
    internal int[] ParameterOfValue { get; }

    /// <returns>-1 if there is no such parameter.</returns>
    internal int NumberOf(int id) => numberById.GetValueOrDefault(id, -1);

    internal sealed record Parameter(string Name, ParameterKind Kind, float Default);

    /// <param name="Mask">The topmost bones it poses; none for all.</param>
    /// <param name="WeightBy">A parameter that multiplies the weight, or -1.</param>
    internal sealed record Layer(
        State[] States, State? Default, Transition[] Transitions,
        float Weight, int WeightBy, string[] Mask, bool Adds, bool Ik)
    {
        public State? Find(int hash)
        {
            foreach (var state in States)
            {
                if (state.Path == hash || state.Name == hash)
                    return state;
            }

            return null;
        }
    }

    internal sealed class State(int path, int name, Motion motion)
    {
        public int Path => path;

        public int Name => name;

        public Motion Motion => motion;

        public int Tag { get; init; }

        public bool Loop { get; init; }

        public float Speed { get; init; }

        /// <summary>A parameter that multiplies the speed, or -1.</summary>
        public int SpeedBy { get; init; }
    }

    /// <param name="From">Null for any state.</param>
    /// <param name="After">The share of the state that must have been played.</param>
    /// <param name="At">The share at which the new state begins.</param>
    internal sealed record Transition(State? From, State To, Condition[] When, float? After, float Seconds, float At);

    internal readonly record struct Condition(int Parameter, string Comparison, float Value, bool UsesTrigger)
    {
        public bool Holds(float[] parameters) => Comparison switch
        {
            "==" => parameters[Parameter] == Value,
            "!=" => parameters[Parameter] != Value,
            "<" => parameters[Parameter] < Value,
            "<=" => parameters[Parameter] <= Value,
            ">" => parameters[Parameter] > Value,
            _ => parameters[Parameter] >= Value,
        };
    }
}
