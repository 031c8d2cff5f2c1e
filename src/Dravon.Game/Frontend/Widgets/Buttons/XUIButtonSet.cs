namespace Dravon;

/// <summary>The buttons of one dialog, screen or panel, which go live and fall silent together.</summary>
public sealed class XUIButtonSet
{
    readonly List<XUIButton> buttons = [];

    /// <summary>Binds a button that must be there.</summary>
    public XUIButton Bind(
        SceneObject root, string name, Action<UIControl>? onClick,
        XUIButton.StateType look = XUIButton.StateType.AnimateBorderColours) =>
        Add(new XUIButton(root.Need<UIButton>(name), onClick, look));

    /// <summary>Takes in one that was bound elsewhere: an optional one, or one of a derived class.</summary>
    public T Add<T>(T button) where T : XUIButton
    {
        buttons.AddUnique(button);
        return button;
    }

    public void InstallEventHandlers() => buttons.ForEach(static button => button.InstallEventHandlers());

    public void RemoveEventHandlers() => buttons.ForEach(static button => button.RemoveEventHandlers());

    /// <summary>Forgets them all, for an owner that binds anew each time it is shown.</summary>
    public void Clear()
    {
        RemoveEventHandlers();
        buttons.Clear();
    }
}
