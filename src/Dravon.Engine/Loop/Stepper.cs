using System.Reflection;

namespace Dravon.Engine;

/// <summary>Starts scripts and runs their step hooks in the promised order.</summary>
static class Stepper
{
    static readonly string[] HookMethods = ["OnFixedStep", "OnStep", "OnLateStep"];
    static readonly List<StepList>[] ListsByHook = [[], [], []];
    static readonly Dictionary<Type, StepList[]> ListsByClass = [];
    static readonly List<Script> Joining = [];

    public static void Join(Script script)
    {
        if (script.Joining)
            return;

        script.Joining = true;
        Joining.Add(script);
    }

    public static void Leave(Script script)
    {
        foreach (var list in ListsOf(script.GetType()))
            list.Remove(script);
    }

    /// <summary>
    /// Lets those enabled since the last pass join. What a start brings to life starts in the same pass.
    /// </summary>
    public static void StartPass()
    {
        for (var i = 0; i < Joining.Count; i++)
        {
            var script = Joining[i];
            if (script.ActiveAndEnabled)
                script.StartOnce();

            script.Joining = false;
            if (!script.ActiveAndEnabled)
                continue;

            foreach (var list in ListsOf(script.GetType()))
                list.Add(script);
        }

        Joining.Clear();
    }

    public static void Run(StepHook hook)
    {
        // A hook may bring the first script of a class, and with it a new, still empty list.
        using var lists = new Scratch<StepList>();
        lists.List.AddRange(ListsByHook[(int)hook]);
        foreach (var list in lists.List)
            list.Run();
    }

    public static void Reset() => Joining.Clear();

    static StepList[] ListsOf(Type type)
    {
        if (!ListsByClass.TryGetValue(type, out var lists))
            ListsByClass[type] = lists = FindLists(type);
        return lists;
    }

    static StepList[] FindLists(Type type)
    {
        var order = type.GetCustomAttribute<StepOrderAttribute>()?.Order ?? 0;
        List<StepList> found = [];
        for (var hook = StepHook.Fixed; hook <= StepHook.Late; hook++)
        {
            var method = type.GetMethod(HookMethods[(int)hook], BindingFlags.Instance | BindingFlags.NonPublic, []);
            if (method?.DeclaringType == typeof(Script))
                continue;

            var lists = ListsByHook[(int)hook];
            var at = lists.FindLastIndex(list => list.Order <= order);
            if (at < 0 || lists[at].Order != order)
                lists.Insert(++at, new StepList(hook, order));
            found.Add(lists[at]);
        }

        return [.. found];
    }
}
