/*
 * Moves elements between an off-screen and an on-screen offset, each along its own axis. A start
 * call gives every item its target, easing and present offset at once; from then on the owner's
 * Update first counts down the group's delay and then lets each item advance its own timer. An
 * item that arrives queues its end action, which runs at that item's next update, so updates must
 * go on after the slide has ended. Two groups are chained by passing one to the other, whose
 * longest duration becomes the delay.
 */
using EaseType = QOR.EasingFunctions.EaseType;

namespace Dravon;

/// <summary>Slides a group of elements on and off the screen. Its owner updates it in every step.</summary>
public sealed class XUIElementTransitionHelper
{
    public enum Orientation { None, Horizontal, Vertical }

    readonly List<Item> itemList = [];
    /// <summary>
    /// Seconds before the items are updated at all. While it runs, end actions that are already
    /// queued wait too.
    /// </summary>
    float delay;

    public void Add(Item item) => itemList.Add(item);

    public void Clear() => itemList.Clear();

    /// <summary>Jumps there; no end action runs.</summary>
    public void SetOffScreen() => Jump(Item.TransType.OffScreen);

    /// <inheritdoc cref="SetOffScreen"/>
    public void SetOnScreen() => Jump(Item.TransType.OnScreen);

    public void TransitionOffScreen(float delay = 0) => Start(Item.TransType.OffScreen, delay);

    public void TransitionOnScreen(float delay = 0) => Start(Item.TransType.OnScreen, delay);

    /// <summary>Waits for as long as the other group takes to come in.</summary>
    public void TransitionOffScreen(XUIElementTransitionHelper? other) =>
        TransitionOffScreen(other?.GetDurationOnScreen() ?? 0);

    /// <summary>Waits for as long as the other group takes to go.</summary>
    public void TransitionOnScreen(XUIElementTransitionHelper? other) =>
        TransitionOnScreen(other?.GetDurationOffScreen() ?? 0);

    /// <summary>
    /// The slowest item decides, and an empty group takes 0. With items of 0.3 + 0.1 and 0.3 + 0.2
    /// seconds the result is 0.5; the group's own delay is not counted.
    /// </summary>
    public float GetDurationOffScreen() => itemList.Select(item => item.GetDurationOffScreen()).DefaultIfEmpty().Max();

    public float GetDurationOnScreen() => itemList.Select(item => item.GetDurationOnScreen()).DefaultIfEmpty().Max();

    public bool GetTransitionIsActive() => itemList.Exists(static item => item.GetTransitionIsActive());

    public void Update()
    {
        // The step that uses up the delay still returns, so the items first move one update later,
        // and time beyond the delay is not carried over.
        if (delay > 0)
        {
            delay -= Clock.Delta;
            return;
        }

        // An end action may change the list.
        for (var i = 0; i < itemList.Count; i++)
            itemList[i].Update();
    }

    void Jump(Item.TransType end)
    {
        delay = 0;
        foreach (var item in itemList)
            item.Jump(end);
    }

    void Start(Item.TransType towards, float startDelay)
    {
        // Replaces a delay that is still running. The items start now and not after the delay, so
        // their start offsets are those of this moment.
        delay = startDelay;
        foreach (var item in itemList)
            item.Start(towards);
    }

    /// <summary>One element that slides along one axis.</summary>
    /// <param name="actionTransition">Gets the progress: 0 off the screen, 1 on it.</param>
    public sealed class Item(
        UIElement? uiRoot, Orientation orientation, float duration,
        float offScreenOffset, float offScreenDelay, Action? offScreenAction,
        float onScreenOffset, float onScreenDelay, Action? onScreenAction,
        Action<float>? actionTransition, EaseType offScreenEase, EaseType onScreenEase)
    {
        public enum TransType { None, OffScreen, OnScreen }

        StateData stateOff = new(offScreenOffset, offScreenDelay, offScreenAction, new(offScreenEase));
        StateData stateOn = new(onScreenOffset, onScreenDelay, onScreenAction, new(onScreenEase));
        TransType transitionType;
        /// <summary>
        /// Where the element stood when the slide began, so that one turned round halfway goes on
        /// from there without a jump.
        /// </summary>
        float transitionStartOffset;

        /// <summary>Negative while the item's own delay runs.</summary>
        float transitionTimer;
        EaseValue transitionAnim = new();
        Action? queuedAction;

        public void SetOffScreen(float offset, float delay, Action? action, EaseType ease) =>
            stateOff = new(offset, delay, action, new(ease));

        public void SetOnScreen(float offset, float delay, Action? action, EaseType ease) =>
            stateOn = new(offset, delay, action, new(ease));

        /// <summary>
        /// Keeps delay, action and easing. A slide towards the screen that is under way heads for
        /// the new offset from its next update, because the target is read afresh each time.
        /// </summary>
        public void SetOnScreen(float offset) => stateOn = stateOn with { Offset = offset };

        public float GetDurationOffScreen() => duration + stateOff.Delay;

        public float GetDurationOnScreen() => duration + stateOn.Delay;

        /// <summary>
        /// Also true during delays. It turns false on arrival, one update before the end action
        /// runs.
        /// </summary>
        public bool GetTransitionIsActive() => transitionType != TransType.None;

        public float GetOffset() => uiRoot == null || orientation == Orientation.None
            ? 0
            : orientation == Orientation.Horizontal ? uiRoot.Offset.X : uiRoot.Offset.Y;

        public void SetOffset(float offset)
        {
            if (uiRoot == null || orientation == Orientation.None)
                return;

            uiRoot.Offset = orientation == Orientation.Horizontal
                ? uiRoot.Offset with { X = offset }
                : uiRoot.Offset with { Y = offset };
        }

        internal void Jump(TransType end)
        {
            transitionType = TransType.None;
            SetOffset(StateOf(end).Offset);
        }

        internal void Start(TransType towards)
        {
            transitionType = towards;
            transitionAnim = StateOf(towards).Animation;
            // A delay of 0.2 starts the timer at -0.2; with a duration of 0.5 the slide then spans
            // 0.7 seconds, as the duration getters report.
            transitionTimer = -StateOf(towards).Delay;
            transitionStartOffset = GetOffset();
        }

        internal void Update()
        {
            // The field is emptied before the call, so that the action runs once. If the action
            // starts this item again, the code below already advances the new slide in the same
            // update.
            var due = queuedAction;
            queuedAction = null;
            due?.Invoke();

            if (transitionType == TransType.None || (transitionTimer += Clock.Delta) < 0)
                return;

            var target = StateOf(transitionType);
            // Must be taken before the timer is capped, as a capped timer can no longer exceed the
            // duration.
            var arrived = transitionTimer > duration;
            transitionTimer = MathF.Min(transitionTimer, duration);
            // A duration of 0 counts as finished at once, which also avoids dividing by zero.
            var progress = duration > 0 ? transitionTimer / duration : 1;
            // The end is set to exactly 1 without asking the easing, so the element lands on its
            // target offset. The clamp below cuts off an easing that overshoots.
            var eased = progress < 1 ? transitionAnim.Calculate(transitionTimer, 0, 1, duration) : 1;
            SetOffset(float.Lerp(transitionStartOffset, target.Offset, Maths.Clamp01(eased)));
            // The callback gets linear progress, not the eased one. A quarter of the way off the
            // screen it receives 0.75.
            actionTransition?.Invoke(transitionType == TransType.OnScreen ? progress : 1 - progress);

            if (arrived)
                (queuedAction, transitionType) = (target.Action, TransType.None);
        }

        StateData StateOf(TransType end) => end == TransType.OnScreen ? stateOn : stateOff;

        readonly record struct StateData(float Offset, float Delay, Action? Action, EaseValue Animation);
    }
}
