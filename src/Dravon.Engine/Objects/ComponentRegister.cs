namespace Dravon.Engine;

/// <summary>The components of all scenes by class, so that a search by type visits only candidates.</summary>
static class ComponentRegister
{
    static readonly Dictionary<Type, List<Component>> ByClass = [];
    static readonly Dictionary<Type, List<List<Component>>> ByQuestion = [];

    public static void Add(Component component)
    {
        var type = component.GetType();
        if (!ByClass.TryGetValue(type, out var list))
        {
            ByClass[type] = list = [];
            foreach (var (asked, lists) in ByQuestion)
            {
                if (asked.IsAssignableFrom(type))
                    lists.Add(list);
            }
        }

        component.RegisterSlot = list.Count;
        list.Add(component);
    }

    public static void Remove(Component component)
    {
        var slot = component.RegisterSlot;
        if (slot < 0)
            return;

        var list = ByClass[component.GetType()];
        list[slot] = list[^1];
        list[slot].RegisterSlot = slot;
        list.RemoveAt(list.Count - 1);
        component.RegisterSlot = -1;
    }

    /// <summary>One list for each class that is a <paramref name="type"/>; within a list there is no order.</summary>
    public static List<List<Component>> Of(Type type)
    {
        if (ByQuestion.TryGetValue(type, out var lists))
            return lists;

        ByQuestion[type] = lists = [];
        foreach (var (candidate, list) in ByClass)
        {
            if (type.IsAssignableFrom(candidate))
                lists.Add(list);
        }

        return lists;
    }

    public static void Reset()
    {
        foreach (var list in ByClass.Values)
        {
            list.ForEach(component => component.RegisterSlot = -1);
            list.Clear();
        }
    }
}
