using System.Runtime.CompilerServices;

namespace Dravon;

// Who hears of the touches on which element.
public partial class UIRoot
{
    /// <param name="touchPosition">From the element's top left corner, y downward.</param>
    public delegate void TouchEventHandler(Vector2 touchPosition);

    /// <summary>
    /// The handlers of one kind of event. Each class has one at most on an element, so adding twice is safe.
    /// </summary>
    sealed class HandlerTable
    {
        readonly Dictionary<UIElement, TouchEventHandler> chains = [];

        public void Add(UIElement? element, TouchEventHandler? handler)
        {
            if (element == null || handler == null)
                return;

            var chain = chains.GetValueOrDefault(element);
            foreach (var present in Delegate.EnumerateInvocationList(chain))
            {
                if (AuthorOf(present) == AuthorOf(handler))
                    return;
            }

            chains[element] = chain + handler;
        }

        public void Remove(UIElement? element, TouchEventHandler? handler)
        {
            if (element != null && chains.Remove(element, out var chain) && chain - handler is { } rest)
                chains[element] = rest;
        }

        public void Forget(UIElement element) => chains.Remove(element);

        public void Send(UIElement? element, Vector2 touchPosition)
        {
            if (element != null && chains.TryGetValue(element, out var chain))
                chain(touchPosition);
        }

        /// <summary>The class that a person wrote, not the one that the compiler made for a lambda in it.</summary>
        static Type? AuthorOf(TouchEventHandler handler)
        {
            var type = handler.Method.DeclaringType;
            while (type is { IsNested: true } && type.IsDefined(typeof(CompilerGeneratedAttribute), inherit: false))
                type = type.DeclaringType;

            return type;
        }
    }

    readonly HandlerTable onClickEvents = new();
    readonly HandlerTable onReleaseEvents = new();
    readonly HandlerTable onLeaveEvents = new();
    readonly HandlerTable onDragEvents = new();

    /// <summary>Raised by <see cref="OnClick"/> for a touch beside a modal root's content.</summary>
    public event Action<UIRoot>? OnModalCancelClickEvent;

    /// <summary>Raised by <see cref="OnRelease"/> for a touch beside a modal root's content.</summary>
    public event Action<UIRoot>? OnModalCancelReleaseEvent;

    public void AddClickEvent(UIElement? element, TouchEventHandler? handler) => onClickEvents.Add(element, handler);

    public void AddReleaseEvent(UIElement? element, TouchEventHandler? handler) =>
        onReleaseEvents.Add(element, handler);

    public void AddLeaveEvent(UIElement? element, TouchEventHandler? handler) => onLeaveEvents.Add(element, handler);

    public void AddDragEvent(UIElement? element, TouchEventHandler? handler) => onDragEvents.Add(element, handler);

    public void RemoveClickEvent(UIElement? element, TouchEventHandler? handler) =>
        onClickEvents.Remove(element, handler);

    public void RemoveReleaseEvent(UIElement? element, TouchEventHandler? handler) =>
        onReleaseEvents.Remove(element, handler);

    public void RemoveLeaveEvent(UIElement? element, TouchEventHandler? handler) =>
        onLeaveEvents.Remove(element, handler);

    public void RemoveDragEvent(UIElement? element, TouchEventHandler? handler) =>
        onDragEvents.Remove(element, handler);

    public void SendClickEvent(UIElement? element, Vector2 touchPosition) => onClickEvents.Send(element, touchPosition);

    public void SendReleaseEvent(UIElement? element, Vector2 touchPosition) =>
        onReleaseEvents.Send(element, touchPosition);

    public void SendLeaveEvent(UIElement? element, Vector2 touchPosition) => onLeaveEvents.Send(element, touchPosition);

    public void SendDragEvent(UIElement? element, Vector2 touchPosition) => onDragEvents.Send(element, touchPosition);

    public void InstallTouchEventsForElement(
        UIElement? element,
        TouchEventHandler? onClick,
        TouchEventHandler? onRelease,
        TouchEventHandler? onLeave,
        TouchEventHandler? onDrag)
    {
        AddClickEvent(element, onClick);
        AddReleaseEvent(element, onRelease);
        AddLeaveEvent(element, onLeave);
        AddDragEvent(element, onDrag);
    }

    public void RemoveTouchEventsForElement(
        UIElement? element,
        TouchEventHandler? onClick,
        TouchEventHandler? onRelease,
        TouchEventHandler? onLeave,
        TouchEventHandler? onDrag)
    {
        RemoveClickEvent(element, onClick);
        RemoveReleaseEvent(element, onRelease);
        RemoveLeaveEvent(element, onLeave);
        RemoveDragEvent(element, onDrag);
    }

    /// <summary>
    /// For a dialog that closes when the player touches beside it: register this for the root itself.
    /// </summary>
    public virtual void OnClick(Vector2 clickPosition)
    {
        if (IsBesideModalContent(clickPosition))
            OnModalCancelClickEvent?.Invoke(this);
    }

    /// <inheritdoc cref="OnClick"/>
    public virtual void OnRelease(Vector2 releasePosition)
    {
        if (IsBesideModalContent(releasePosition))
            OnModalCancelReleaseEvent?.Invoke(this);
    }

    public override void ResetAllEvents() => OnModalCancelClickEvent = OnModalCancelReleaseEvent = null;

    internal void ForgetTouchEvents(UIElement element)
    {
        onClickEvents.Forget(element);
        onReleaseEvents.Forget(element);
        onLeaveEvents.Forget(element);
        onDragEvents.Forget(element);
    }

    bool IsBesideModalContent(Vector2 position) =>
        Modal && Child != null && !UIUtility.CalculateRenderRect(Child, uiSpace: true).Contains(position);
}
