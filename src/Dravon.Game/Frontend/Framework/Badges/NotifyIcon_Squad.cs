using System.Text;

namespace Dravon;

/// <summary>The badge of the squad: members not yet looked at, or else members ready for their next rank.</summary>
/// <remarks>A member is known by the stem of its id, "squad0001" of "squad0001_2_7", which never changes.</remarks>
public static class NotifyIcon_Squad
{
    public enum NotifyType { None, New, Promote }

    const string PrefKeyNewCardCount = "UI_SquadNotify_v2_NewCardCount";
    const string PrefKeyNewCardIIDPrefix = "UI_SquadNotify_v2_NewCardFID_";

    static readonly BadgeCheck Check = new(updateFrequency: 0);
    static HashSet<string> newCardSet = [];
    static int countPromoteCards;

    static NotifyIcon_Squad() => GameLoop.OnReset(Check.Reset);

    static ProfileManager Profile => ProfileManager.Instance;

    public static int GetNotifyCount(out NotifyType type)
    {
        Validate();
        Update();
        (type, var count) = newCardSet.Count > 0 ? (NotifyType.New, newCardSet.Count)
            : countPromoteCards > 0 ? (NotifyType.Promote, countPromoteCards)
            : (NotifyType.None, 0);
        return count;
    }

    public static void AddNewCard(MetaCard? card)
    {
        Validate();
        if (Stem(card) is { } stem && IsOwned(stem) && newCardSet.Add(stem))
            Store_NewCards();
    }

    public static void RemoveNewCard(MetaCard? card)
    {
        Validate();
        if (Stem(card) is { } stem && newCardSet.Remove(stem))
            Store_NewCards();
    }

    public static bool GetIsNewCard(MetaCard? card)
    {
        Validate();
        return Stem(card) is { } stem && newCardSet.Contains(stem);
    }

    public static void Enable(bool enable) => Check.EnableCheck = enable;

    public static void Validate()
    {
        if (!Check.ProfileChanged())
            return;

        countPromoteCards = 0;
        Restore_NewCards();
    }

    public static void Update()
    {
        if (Check.EnableCheck && Check.CardsChanged())
            countPromoteCards = Profile.SquadCards.Count(card => SquadCardDefinition.GetOpenPromotion(card) != null);
    }

    public static void Restore_NewCards() =>
        RestoreFIDList(out newCardSet, PrefKeyNewCardCount, PrefKeyNewCardIIDPrefix);

    public static void Store_NewCards() => StoreFIDList(newCardSet, PrefKeyNewCardCount, PrefKeyNewCardIIDPrefix);

    /// <summary>Leaves out what cannot be read, and members that the player no longer has.</summary>
    public static void RestoreFIDList(out HashSet<string> set, string countKey, string itemKeyPrefix)
    {
        set = [];
        Span<byte> bytes = stackalloc byte[256];
        var count = Profile.SquadCards.Length == 0 ? 0 : PlayerPrefsHelper.ReadInt(countKey);
        for (var i = 0; i < count; i++)
        {
            var stored = PlayerPrefsHelper.ReadString(itemKeyPrefix + i, "") ?? "";
            if (Convert.TryFromBase64String(stored, bytes, out var length) && length > 0
                && Encoding.UTF8.GetString(bytes[..length]) is var stem && IsOwned(stem))
                set.Add(stem);
        }
    }

    public static void StoreFIDList(HashSet<string> set, string countKey, string itemKeyPrefix)
    {
        PlayerPrefsHelper.WriteInt(countKey, set.Count);
        foreach (var (i, stem) in set.Index())
            PlayerPrefsHelper.WriteString(itemKeyPrefix + i, Convert.ToBase64String(Encoding.UTF8.GetBytes(stem)));
    }

    static string? Stem(MetaCard? card) => card?.FID.Split('_') is [var stem, _, _] ? stem : null;

    static bool IsOwned(string stem) =>
        Array.Exists(Profile.SquadCards, card => card.FID.StartsWith(stem, StringComparison.Ordinal));
}
