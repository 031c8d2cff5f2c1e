namespace Dravon;

// Look-ups by id over all the UIBinding components of the tree, in the order in which they started.
public partial class UIRoot
{
    readonly List<UIBinding> bindings = [];

    public void RegisterBinding(UIBinding binding) => bindings.AddUnique(binding);

    public void DeregisterBinding(UIBinding binding) => bindings.Remove(binding);

    /// <returns>Null for an id that nobody knows; empty if its elements are all gone.</returns>
    public UIElement[]? GetBinding(string id)
    {
        List<UIElement?> found = [.. bindings.SelectMany(binding => binding.Get(id))];
        return found.Count == 0 ? null : [.. found.Where(element => element != null)!];
    }

    /// <returns>Null if none of the elements has such a component.</returns>
    public T[]? GetBinding<T>(string id)
        where T : Component
    {
        T[] found = [.. bindings.SelectMany(binding => binding.Get<T>(id))];
        return found.Length == 0 ? null : found;
    }

    public UIElement? GetFirstBinding(string id) =>
        bindings.Select(binding => binding.GetFirst(id)).FirstOrDefault(element => element != null);

    public T? GetFirstBinding<T>(string id)
        where T : Component => GetBinding<T>(id)?[0];
}
