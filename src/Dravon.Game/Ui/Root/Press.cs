namespace Dravon;

/// <summary>Knows whether a press was meant for what now lies under it. If not, no control hears of it.</summary>
/// <remarks>
/// People click twice, click on while they wait, and are about to click when something comes up. So there are three
/// rules. A double click on a button, or beside a dialog, is one click. What has come up under a resting hand is not yet
/// what the hand means. And what comes unasked, or costs, takes no press before it could be read. Who clicks on at one
/// place through either that or a new screen has to pause.
/// </remarks>
public static class Press
{
    /// <summary>So long a press beside what has come unasked was meant for what lay there, and does not close it.</summary>
    const float ReadingSeconds = 2;

    static readonly List<News> Latest = [];

    /// <summary>The hand rests there, or hardly moves.</summary>
    static Vector3 restsAt;

    static Vector3 hand;
    static Vector2 mouse;

    /// <summary>The last press that was meant, and what it was on: null for the world.</summary>
    static (UIElement? On, double Time) last;

    static double beganAt;

    static Press() => GameLoop.OnReset(() =>
    {
        Latest.Clear();
        (restsAt, RestsSince, hand, mouse) = (default, 0, default, default);
        (last, beganAt, IsMeant, IsDouble) = ((null, double.NegativeInfinity), 0, true, false);
    });

    /// <summary>Changes whenever the hand goes elsewhere.</summary>
    public static double RestsSince { get; private set; }

    /// <summary>The hand has done there what it came for.</summary>
    public static bool HasPressedWhereItRests => beganAt > RestsSince;

    /// <summary>For those who read the touches themselves.</summary>
    public static bool IsMeant { get; private set; } = true;

    /// <summary>The press that began last. It tells a release from that of another.</summary>
    public static int Number { get; private set; }

    /// <summary>So long it has been held. Steps that took long before it do not count.</summary>
    public static double HeldSeconds => Clock.UnscaledNow - beganAt;

    /// <summary>It is the second of a double click: on the world it must not take back what the first has done.</summary>
    public static bool IsDouble { get; private set; }

    /// <summary>Something has come up, or means something else than before. Of roots this is known.</summary>
    /// <param name="thing">With all in it. Null for whatever lies under the pointer.</param>
    /// <param name="unasked">It takes no press before it could be read.</param>
    public static void Renew(UIElement? thing, bool unasked = false)
    {
        restsAt = hand;
        Latest.RemoveAll(static news => news.Age >= ReadingSeconds);
        Latest.Add(new(thing, unasked, Clock.UnscaledNow));
    }

    /// <summary>Whether a press there would come before the player has seen it.</summary>
    public static bool IsTooEarlyFor(UIElement? element, Vector3 place)
    {
        foreach (var news in Latest)
        {
            if (news.IsTooFreshFor(element, rests: IsNear(place, restsAt)))
                return true;
        }

        return false;
    }

    /// <summary>Whether a key would be pressed before the player has seen what it does.</summary>
    /// <param name="unasked">Only if it has come up by itself, or costs.</param>
    public static bool IsUnread(UIElement element, bool unasked = false) => Latest.Exists(
        news => news.Age < Input.FirstMoment && (news.MustBeRead || !unasked) && news.IsAbout(element));

    internal static void FollowHand()
    {
        // A finger that has lifted is still where it was. The pointer may be elsewhere.
        if (InputManager.TouchCount > 0)
            hand = InputManager.TouchPosition(0);
        else if (Input.Mouse != mouse)
            hand = new(Input.Mouse, 0);

        mouse = Input.Mouse;
        if (!IsNear(hand, restsAt))
            (restsAt, RestsSince) = (hand, Clock.UnscaledNow);
    }

    /// <param name="on">Null for the world.</param>
    internal static void Begin(UIElement? on)
    {
        var now = Clock.UnscaledNow;
        (restsAt, beganAt) = (hand, now);
        Number++;
        IsDouble = now - last.Time < Input.DoubleClickSeconds && RestsSince <= last.Time
            && !UIButton.GetHasPressureTouch(); // the right button asks for something else
        IsMeant = !HoldOff(on) && !(IsDouble && IsAnswered(on));
        if (IsMeant && !ControlHold.Any && on is not UIButton { IsDeaf: true })
            last = (on, now);
    }

    /// <summary>It has stopped a list or moved it, and what it was on has not answered.</summary>
    internal static void Scroll() => last.On = null;

    /// <summary>The first click has done its work, and what lies there now may be something else.</summary>
    static bool IsAnswered(UIElement? on) =>
        last.On is UIRoot || (last.On is UIButton button && !(button.TakesEveryClick && ReferenceEquals(button, on)));

    /// <returns>Whether the press comes too early for what is new there.</returns>
    static bool HoldOff(UIElement? on)
    {
        var early = false;
        for (var i = 0; i < Latest.Count; i++)
        {
            var news = Latest[i];
            if (!news.IsTooFreshFor(on, rests: true))
                continue;

            early = true;
            if (news.WaitsForPause && RestsSince <= news.Since)
            {
                var since = Clock.UnscaledNow + Input.FirstMoment - news.SecondsFor(on);
                Latest[i] = news with { Since = Math.Max(news.Since, since) };
            }
        }

        return early;
    }

    static bool IsNear(Vector3 place, Vector3 other) => Vector3.Distance(place, other) < UIRoot.TremblingDistance;

    readonly record struct News(UIElement? Thing, bool MustBeRead, double Since)
    {
        /// <summary>Who clicks on at one place has to pause.</summary>
        public bool WaitsForPause => MustBeRead || ReferenceEquals(Thing, null);

        /// <remarks>In the game's time: while a dialog takes long to open, a press waits to be heard.</remarks>
        public double Age => Clock.UnscaledNow - Since;

        public float SecondsFor(UIElement? element) =>
            MustBeRead && element is UIRoot ? ReadingSeconds : Input.FirstMoment;

        public bool IsTooFreshFor(UIElement? element, bool rests) =>
            Age < SecondsFor(element) && (MustBeRead || (rests && RestsSince <= Since)) && IsAbout(element);

        public bool IsAbout(UIElement? element) => ReferenceEquals(Thing, null)
            || (element != null && Thing != null && element.Transform.IsBelow(Thing.Transform));
    }
}
