namespace Dravon;

/// <summary>Gives elements ids, under which their root finds them.</summary>
public sealed class UIBinding : Script
{
    public sealed class Binding
    {
        public string Id = "";
        public UIElement? Element;
    }

    public Binding[] Bindings = [];

    UIRoot? root;

    /// <returns>Missing elements too.</returns>
    public List<UIElement?> Get(string id) => [.. Bindings.Where(pair => pair.Id == id).Select(pair => pair.Element)];

    public UIElement? GetFirst(string id) => Array.Find(Bindings, pair => pair.Id == id)?.Element;

    public List<T> Get<T>(string id)
        where T : Component => [.. Get(id).Select(element => element.Alive?.Get<T>()).OfType<T>()];

    public T? GetFirst<T>(string id)
        where T : Component => Get<T>(id).FirstOrDefault();

    public void RegisterBinding()
    {
        root = Get<UIElement>().Alive?.FindSelfOrAncestor<UIRoot>();
        root.Alive?.RegisterBinding(this);
    }

    public void DeregisterBinding()
    {
        root.Alive?.DeregisterBinding(this);
        root = null;
    }

    protected override void OnStarted() => RegisterBinding();

    protected override void OnDestroyed() => DeregisterBinding();
}
