namespace Dravon;

/// <summary>A strip along one edge of the front end, which screens show, hide and lift over their dialogs.</summary>
public abstract class StripDialog : Script
{
    readonly Stack<int> stateStackZDepth = [];

    protected UIRoot UiDialogRoot => field = field.Alive ?? Get<UIRoot>()!;

    protected static UIElementContainer? CommonElements => MenuController.CommonElements;

    protected abstract int RequiredZIndex { get; }

    protected int Depth
    {
        get => UiDialogRoot.Child.Alive?.ZIndex ?? RequiredZIndex;
        set => UiDialogRoot.Child.Alive?.ZIndex = value;
    }

    protected void PushDepth(int newDepth)
    {
        stateStackZDepth.Push(Depth);
        Depth = newDepth;
    }

    protected void PopDepth() => Depth = stateStackZDepth.TryPop(out var saved) ? saved : RequiredZIndex;
}
