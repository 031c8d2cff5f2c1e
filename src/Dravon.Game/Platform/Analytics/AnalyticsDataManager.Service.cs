/*
 * Tells the analytics service about the player through QORAmplitude, as user properties and as
 * named events. A method that logs an event hands its entries to LogEvent, which fills the shared
 * props with the common values, adds the entries, sends them and clears up. AmpSessionStart takes
 * the earlier totals from the profile and forgets which amounts were sent, so the next event
 * reports them afresh. The methods for adverts, daily rewards and promotions send nothing; they
 * add to ServiceSession.
 */
using Entries = System.Collections.Generic.IEnumerable<(string Key, object? Value)>;
using Values = System.Collections.Generic.IReadOnlyDictionary<string, object>;

namespace Dravon;

// What an outside analytics service would be told: properties of the player, and named events.
public sealed partial class AnalyticsDataManager
{
    /// <summary>
    /// A row's place here is also its place in oldAmounts, which takes its length from this table,
    /// so a new row needs no change elsewhere.
    /// </summary>
    static readonly (string Commodity, string Property)[] ReportedAmounts =
    [
        (Commodities.Gem, "current_gems"), (Commodities.Gold, "current_gold"), (Commodities.Oil, "current_oil"),
        (Commodities.Elixir, "current_elixir"), (Commodities.Trophy, "current_trophy"),
        ("commodityTicket", "current_ticket"), ("commodityMedalRed", "current_medal_red"),
        ("commodityMedalGreen", "current_medal_green"), ("commodityMedalBlue", "current_medal_blue"),
        ("commodityMedalPurple", "current_medal_purple"), ("commodityMedalYellow", "current_medal_yellow"),
    ];

    /// <summary>
    /// The kinds that UpdateNotifyFlags may list as allowed; a set bit takes its kind off that
    /// list.
    /// </summary>
    static readonly PushNotifType[] ReportedKinds =
    [
        PushNotifType.BuildingAlerts, PushNotifType.PromotionAlerts, PushNotifType.BattleAlerts,
        PushNotifType.ResearchAlerts, PushNotifType.RewardAlerts, PushNotifType.RBaseAlerts, PushNotifType.EventAlerts,
    ];

    /// <summary>
    /// The amounts last sent, in the order of ReportedAmounts.
    /// </summary>
    readonly int[] oldAmounts = new int[ReportedAmounts.Length];
    /// <summary>
    /// Working space for one event at a time; empty between events.
    /// </summary>
    readonly Dictionary<string, object> props = [];
    TimeSpan totalSessionTime;
    int totalSessionCount, notifFlags;

    public AmpSession ServiceSession { get; } = new();

    /// <summary>The service's session is open. It outlasts a pause, and ends when the player changes.</summary>
    public bool GotOldSession { get; private set; }

    /// <summary>
    /// Sends one id under three names, with the empty text for null. It reads Profile.Random, so a
    /// profile must be at hand.
    /// </summary>
    public void UpdatePlayerId(string? id)
    {
        foreach (var name in (string[])["user_id", "player_id", "tervoxa_id"])
            QORAmplitude.SetUserProperty(name, id ?? "");

        QORAmplitude.SetOnceUserProperty("store", "GooglePlay");
        QORAmplitude.SetUserProperty("user_sampling_assignment", (int)Profile.Random);
        QORAmplitude.SetUserProperty("user_experiment_assignment", 0);
        QORAmplitude.SetUserProperty<string[]>("experiment_names", [""]);
        QORAmplitude.SetUserProperty<string[]>("experiment_groups", [""]);
    }

    public void AmpSessionStart()
    {
        if (ProfileValid)
        {
            // The server counts sessions, days and seconds in three members of this card.
            var card = Profile.FindCard("commodityNewSession");
            (totalSessionTime, totalSessionCount) = (TimeSpan.FromSeconds(card?.SpinBuffIndex ?? 0), card?.Value ?? 0);
            // Without the card the totals above become 0, while ServiceSession keeps its former
            // counter and day.
            if (card != null)
                (ServiceSession.SessionCounter, ServiceSession.ActiveDay) = (card.Value, card.PrestigeLevel);
        }

        // Equal times make Duration 0 at the start.
        ServiceSession.StartTime = ServiceSession.EndTime = GetServerTime();
        ServiceSession.NotifType = ServiceSession.NotifContext = "";
        GotOldSession = true;
        QORAmplitude.SetUserProperty("session_counter", totalSessionCount);
        // -1 marks an amount as not yet sent. With 0 here, a player who owns none of a commodity
        // would have nothing reported for it.
        Array.Fill(oldAmounts, -1);
    }

    public void AmpSessionEnd() => LogSessionAccount();

    /// <summary>
    /// Marks the session as closed; what ServiceSession has gathered stays there.
    /// </summary>
    public void LogSessionAccount() => GotOldSession = false;

    public void LogFirstLaunch() => LogEvent("first_launch", []);

    public void LogSignUp(string? context, Values? rewards) =>
        LogEvent("sign_up", [("context", context), .. Suffixed(rewards, "_added")]);

    public void LogDeviceLinked(string? context) => LogEvent("device_linked", [("context", context)]);

    public void LogStoreInteraction(string? context, TimeSpan timeSpent, string? outcome, string? storeType) =>
        LogEvent(
            "store_interaction",
            [
                ("context", context), ("time_spent", timeSpent.TotalSeconds), ("outcome", outcome),
                ("store_type", storeType),
            ]);

    public void LogCurrencySpent(string? purchase, Values? spent, string? context, int quantityPurchased) => LogEvent(
        "currency_spent",
        [
            ("context", context), ("purchase", purchase), ("quantity_purchased", quantityPurchased),
            .. Suffixed(spent, "_spent"),
        ]);

    public void LogSocialEvent(
        string? eventType, string? targetFbId, string? senderFbId, Values? rewards, string? giftSent) => LogEvent(
        "social_event",
        [
            ("event_type", eventType), ("target_fb_id", targetFbId), ("sender_fb_id", senderFbId),
            ("gift_sent", giftSent), .. Suffixed(rewards, "_added"),
        ]);

    /// <summary>
    /// The names go out without a suffix, so a property called "session_time" clashes with the
    /// common one and the event is dropped.
    /// </summary>
    public void Log(string eventId, Values? properties) => LogEvent(eventId, Suffixed(properties, ""));

    public void UpdateNotifyFlags(int flags)
    {
        // Unchanged flags send nothing.
        if (flags == notifFlags)
            return;

        notifFlags = flags;
        var word = (PushNotifType)flags;
        // The bits say what is switched off, the property what is allowed. If just the
        // BattleAlerts bit is set and notifications are permitted, the list has "Misc" and the
        // reported kinds other than BattleAlerts. Without permission it is empty.
        QORAmplitude.SetUserProperty(
            "notif_allowed",
            word.IsPermitted
                ? string.Join(',', ["Misc", .. ReportedKinds.Where(kind => !word.HasFlag(kind))])
                : "");
    }

    public void UpdateSocialProperties(string? id, string? provider)
    {
        // The provider's letter picks the property: "G" sets "gp_games_id". An unknown letter or
        // null sets nothing.
        if (provider switch { "A" => "game_center_id", "G" => "gp_games_id", "Z" => "game_circle_id", _ => null }
            is { } name)
            QORAmplitude.SetUserProperty(name, id ?? "");
    }

    public void UpdateFbProperties(
        string? userId, string? userName, string? userGender, string? userLocale, int userNumFriends,
        string? userEmail) => SetProperties(
        ("fb_id", userId), ("fb_name", userName), ("fb_gender", userGender), ("fb_location", userLocale),
        ("fb_num_friends", userNumFriends), ("fb_email", userEmail));

    public void UpdateAdjustProperties(string? trackerToken, string? campaign, string? adgroup, string? creative) =>
        SetProperties(
            ("adjust_trackerToken", trackerToken), ("adjust_campaign", campaign), ("adjust_adgroup", adgroup),
            ("adjust_creative", creative));

    public void LogAdRequested(string id) => ServiceSession.AdsRequested.Add(id);

    public void LogAdStarted(string id) => ServiceSession.AdsStarted.Add(id);

    public void LogAdSeen(string id) => ServiceSession.AdsSeen.Add(id);

    public void LogAdClicked(string id) => ServiceSession.AdsClicked.Add(id);

    public void LogAdUnfilled(string id) => ServiceSession.AdsUnfilled.Add(id);

    public void LogAdSeenWhy(string id) => ServiceSession.AdsSeenWhy.Add(id);

    public void LogDailyReward(string id) => ServiceSession.DailyRewards.Add(id);

    public void LogXpromoMap(List<string> texts) => ServiceSession.XpromoMap.Add(texts);

    public void LogXpromoPopup(List<string> texts) => ServiceSession.XpromoPopup.Add(texts);

    public void LogXpromoFollowed(List<string> texts) => ServiceSession.XpromoFollowed.Add(texts);

    /// <summary>
    /// Turns a "gold" of 50 into "gold_spent" of 50 when the suffix is "_spent". Null gives no
    /// entries, so callers can spread the result unchecked.
    /// </summary>
    static Entries Suffixed(Values? values, string suffix) =>
        values?.Select(entry => (entry.Key + suffix, (object?)entry.Value)) ?? [];

    static void SetProperties(params Entries properties)
    {
        // Null is sent as the empty text, not passed over.
        foreach (var (name, value) in properties)
            QORAmplitude.SetUserProperty(name, value ?? "");
    }

    /// <summary>An event that names a property twice is dropped.</summary>
    void LogEvent(string eventId, Entries entries)
    {
        // Must come before the entries: it clears the props, and the common names have to be there
        // for TryAdd to find a clash. It also sends the changed amounts, even if the event itself
        // is then dropped.
        AddProps();
        if (entries.All(entry => props.TryAdd(entry.Key, entry.Value ?? "")))
            QORAmplitude.LogEvent(eventId, props);
        ClearProps();
    }

    /// <summary>What goes with every event. Of the player's goods, those that have changed are reported.</summary>
    void AddProps()
    {
        // If an earlier event threw before its own clearing, its entries would still be here and
        // could clash with the new ones.
        ClearProps();
        var session = GetServerTime() - sessionStartTime;
        // Before the session starts there is no start time to count from, so both times are 0.
        // Later, 3600 seconds from earlier sessions and 120 in this one give 120 and 3720.
        props["session_time"] = sessionStarted ? session.TotalSeconds : 0;
        props["in_app_time"] = sessionStarted ? (totalSessionTime + session).TotalSeconds : 0;
        props["sampling_rate"] = 0;
        props["app_language"] = LanguageManager.GameLanguage;
        props["event_identifier"] = props["furthest_event_level"] = "";
        // The amounts need a profile; without one the event still goes out with the values above.
        if (!ProfileValid)
            return;

        foreach (var (index, (commodity, property)) in ReportedAmounts.Index())
        {
            // The "is var" part matches every amount and only gives it a name. Sending and
            // remembering happen in one step: amounts of 50, 50 and 40 at three events send 50,
            // nothing, then 40.
            if (Profile.Commodity(commodity) is var amount && amount != oldAmounts[index])
                QORAmplitude.SetUserProperty(property, oldAmounts[index] = amount);
        }
    }

    void ClearProps() => props.Clear();

    /// <summary>What has happened in the service's session.</summary>
    public sealed class AmpSession
    {
        public readonly TypeCounter AdsRequested = new(), AdsStarted = new(), AdsSeen = new();
        public readonly TypeCounter AdsClicked = new(), AdsUnfilled = new(), AdsSeenWhy = new();
        public readonly List<string> DailyRewards = [];
        public readonly List<List<string>> XpromoMap = [], XpromoPopup = [], XpromoFollowed = [];
        public DateTime StartTime, EndTime;
        public int SessionCounter, ActiveDay;

        /// <summary>Of the notification that opened the session.</summary>
        public string NotifType = "", NotifContext = "";

        /// <summary>Whole seconds.</summary>
        public int Duration => (int)(EndTime - StartTime).TotalSeconds;

        /// <summary>Counts by id.</summary>
        public sealed class TypeCounter
        {
            /// <summary>
            /// Ordinal order keeps the output the same whatever the machine's language.
            /// </summary>
            readonly SortedDictionary<string, int> counts = new(StringComparer.Ordinal);

            /// <summary>
            /// An id not seen before counts as 0, so its first Add stores 1.
            /// </summary>
            public void Add(string id) => counts[id] = Get(id) + 1;

            public int Get(string id) => counts.GetValueOrDefault(id);

            public void Reset() => counts.Clear();

            /// <summary>
            /// Hands over an array of pairs, sorted by id.
            /// </summary>
            public string ToJson() => Json.Write(counts.ToArray());
        }
    }
}
