/*
 * Turns controller XML into an AnimatorGraph in which names have become parameter numbers, state
 * objects and clips. Read goes from what is referred to towards what refers to it: clip files,
 * parameters, Clip elements, then layers with their states and, last, their transitions. The
 * parameter list and the clip table are filled on the way and looked up by NumberOf and FindClip.
 * They are not emptied, so a reader is good for one call of Read.
 */
using System.Text.RegularExpressions;
using System.Xml.Linq;
using static Dravon.Engine.AnimatorGraph;

namespace Dravon.Engine;

/// <summary>Reads a .controller file. The first fault ends the reading, with its line.</summary>
sealed partial class GraphReader
{
    /// <summary>
    /// Seconds that a transition fades if its Go element has no "blend".
    /// </summary>
    const float UsualBlend = 0.15f;

    readonly XElement root;
    /// <summary>
    /// A parameter's index here is its number in layers, states, blends and conditions, so the
    /// order must stay as read.
    /// </summary>
    readonly List<Parameter> parameters = [];
    readonly Dictionary<string, Clip> clips = [];

    public GraphReader(ContentFile file) => root = file.Xml();

    public AnimatorGraph Read()
    {
        root.Allow("name clips");
        if (root.Elements().FirstOrDefault(part => part.Kind is not ("Parameter" or "Layer" or "Clip")) is { } stranger)
            throw stranger.Fault("only Parameter, Layer and Clip may stand in a controller");

        foreach (var file in root.Words("clips"))
        {
            if (Packaged.LoadAll<Clip>(file) is not [_, ..] found)
                throw root.Fault($"there are no clips in \"{file}\"");
            // A name that comes again replaces the earlier clip, so later files win.
            foreach (var clip in found)
                clips[clip.Name] = clip;
        }

        // Must come before the clips and layers, since NumberOf finds only what is already in the
        // list.
        parameters.AddRange(root.Elements("Parameter").Select(ReadParameter));
        // In file order: a Clip element can build on those above it, but not on those below.
        foreach (var element in root.Elements("Clip"))
            AddClip(element);
        List<Layer> layers = [.. root.Elements("Layer").Select(ReadLayer)];
        return new AnimatorGraph(parameters, layers) { Name = root.Text("name") ?? "" };
    }

    static Parameter ReadParameter(XElement element)
    {
        element.Allow("name type default curve");
        // Each kind is kept as a number; for a switch, "true" is 1 and "false" is 0.
        return new(
            element.Required("name"),
            element.Parsed("type", text => Enum.Parse<ParameterKind>(text, ignoreCase: true), ParameterKind.Float),
            element.Text("default") switch { "true" => 1, "false" => 0, _ => element.Number("default") });
    }

    /// <summary>
    /// Three forms: "!Name", "Name", and "Name" with a comparison. "Speed &gt;= 2.5" gives name
    /// "Speed", is "&gt;=" and value "2.5".
    /// </summary>
    [GeneratedRegex(@"^(?:(?<not>!)\s*(?<name>\w+)|(?<name>\w+)\s*"
        + @"(?:(?<is>[=!<>]=|[<>])\s*(?<value>-?\d+(?:\.\d+)?|true|false))?)$")]
    private static partial Regex ConditionForm();

    void AddClip(XElement element)
    {
        var name = element.Required("name");
        // Without a source, the clip already known by this name is the base, so an element can add
        // events to a model's "Walk" and keep its name.
        var source = element.Text("source") is { } from ? FindClip(element, from) : clips.GetValueOrDefault(name);
        if (source == null && element.Attribute("length") == null)
            throw element.Fault($"there is no clip \"{name}\" to add to; a new one needs a source or a length");

        // Called only for its fault: ClipReader does not know the parameters, so a curve for an
        // unknown one has to be caught here.
        foreach (var curve in element.Elements("Curve"))
            NumberOf(curve, curve.Text("parameter"));
        clips[name] = ClipReader.Read(element, source, other => FindClip(element, other));
    }

    /// <summary>
    /// The controller's own clips hide packaged ones of the same name.
    /// </summary>
    Clip FindClip(XElement asking, string name) =>
        clips.GetValueOrDefault(name).Alive ?? ClipReader.Named(asking, name);

    /// <summary>
    /// Gives -1 if no parameter is named, which users such as LayerPlay take as "none"; a name that
    /// is not in the list is a fault.
    /// </summary>
    int NumberOf(XElement asking, string? parameter) => parameter == null
        ? -1
        : parameters.FindIndex(known => known.Name == parameter) is >= 0 and var number
            ? number
            : throw asking.Fault($"there is no parameter \"{parameter}\"");

    Layer ReadLayer(XElement element)
    {
        element.Allow("name weight weightBy mask add ik");
        var states = new OrderedDictionary<string, State>();
        State? first = null;
        // Go elements wait until the states are complete, so that they can name states further
        // down.
        foreach (var part in element.Elements().Where(part => part.Kind != "Go"))
        {
            var state = ReadState(part, element.Text("name") ?? "Base Layer");
            if (!states.TryAdd(part.Required("name"), state))
                throw part.Fault("a state of this name stands above");
            // The first state is the default unless others are marked; of several marked ones the
            // last wins. A layer without states has none.
            if (first == null || part.Flag("default"))
                first = state;
        }

        return new Layer(
            [.. states.Values], first, [.. element.Elements("Go").SelectMany(go => ReadTransitions(go, states))],
            element.Number("weight", 1), NumberOf(element, element.Text("weightBy")), element.Words("mask"),
            element.Flag("add"), element.Flag("ik"));
    }

    State ReadState(XElement element, string layer)
    {
        if (element.Kind is not ("State" or "Blend"))
            throw element.Fault("only State, Blend and Go may stand in a layer");

        element.Allow("name default tag loop speed speedBy " + (element.Kind == "State" ? "clip" : "x y"));
        var name = element.Required("name");
        // The state's own speed goes into the State below, so the motion gets 1 and the speed is
        // not counted twice.
        var motion = ReadMotion(element, speed: 1, at: default);

        // A name with a dot is a whole path, for states that stand in a group of their own.
        var dot = name.LastIndexOf('.');
        // In layer "Base Layer", "Walk" is hashed as "Base Layer.Walk" and "Walk", but "Air.Jump"
        // as "Air.Jump" and "Jump". If the element does not say, the state loops unless one of its
        // clips says no.
        return new State(Animator.Hash(dot < 0 ? $"{layer}.{name}" : name), Animator.Hash(name[(dot + 1)..]), motion)
        {
            Tag = Animator.Hash(element.Text("tag") ?? ""),
            Loop = element.Flag("loop", motion.Clips.All(clip => clip.Loop ?? true)),
            Speed = element.Number("speed", 1),
            SpeedBy = NumberOf(element, element.Text("speedBy")),
        };
    }

    Motion ReadMotion(XElement element, float speed, Vector2 at)
    {
        if (element.Kind != "Blend")
        {
            // A nested Blend stands in for the element that holds it, keeping that element's speed
            // and place; a "clip" beside it is ignored.
            if (element.Element("Blend") is { } inner)
                return ReadMotion(inner, speed, at);

            var clip = element.Text("clip") is { } name ? FindClip(element, name) : null;
            return new Motion { Clip = clip, Speed = speed, At = at };
        }

        // Without "y" the second number is -1, and the blend goes by one parameter.
        return new Motion
        {
            Speed = speed,
            At = at,
            By = (NumberOf(element, element.Required("x")), NumberOf(element, element.Text("y"))),
            Parts = [.. element.Elements().Select(ReadBlendPart)],
        };
    }

    Motion ReadBlendPart(XElement element)
    {
        element.Allow("x y clip speed");
        var speed = element.Number("speed", 1);
        if (element.Kind != "At" || speed <= 0
            || (element.Attribute("clip") == null && element.Element("Blend") == null))
            throw element.Fault("a blend holds At elements, each with a clip or a blend, and a speed above 0");
        return ReadMotion(element, speed, new Vector2(element.Number("x"), element.Number("y")));
    }

    /// <summary>
    /// Makes one transition for each source and each alternative: from "Idle Walk" when "Run or
    /// Jump" gives four. Their order is kept, and LayerPlay takes the first that holds.
    /// </summary>
    IEnumerable<Transition> ReadTransitions(XElement element, OrderedDictionary<string, State> states)
    {
        element.Allow("from to when after blend at");
        var after = element.Attribute("after") == null ? (float?)null : element.Number("after");
        var when = element.Text("when") ?? "";
        if ((after == null && when.Length == 0) || element.Words("from").Length == 0)
            throw element.Fault("it needs \"from\", and \"when\" or \"after\"");

        // An empty "when" still splits into one empty alternative without terms, so a Go with only
        // "after" gives a transition. The source "*" becomes null, meaning any state.
        return
            from source in element.Words("from")
            from alternative in when.Split([" or ", "||"], StringSplitOptions.TrimEntries)
            let terms = alternative.Split(
                [" and ", "&&"], StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
            select new Transition(
                source == "*" ? null : Named(source), Named(element.Required("to")),
                [.. terms.Select(term => ReadCondition(element, term))],
                after, element.Number("blend", UsualBlend), element.Number("at"));

        State Named(string name) =>
            states.GetValueOrDefault(name) ?? throw element.Fault($"there is no state \"{name}\"");
    }

    Condition ReadCondition(XElement element, string text)
    {
        if (ConditionForm().Match(text) is not { Success: true, Groups: var found })
            throw element.Fault($"\"{text}\" is not of the form Name, !Name or Name >= 2");

        var number = NumberOf(element, found["name"].Value);
        // A bare "Jump" is read as Jump != 0 and "!Jump" as Jump == 0, since a missing value
        // counts as 0.
        var comparison = found["is"].Success ? found["is"].Value : found["not"].Success ? "==" : "!=";
        var written = found["value"].Value;
        var value = written switch { "true" => 1, "false" or "" => 0, _ => float.Parse(written) };
        // Marks the triggers that LayerPlay sets back to 0 when it takes the transition; "!Name"
        // only asks that one is not set, and uses nothing up.
        var usesTrigger = parameters[number].Kind == ParameterKind.Trigger && !found["not"].Success;
        return new(number, comparison, value, usesTrigger);
    }
}
