namespace Dravon;

// The list of members and its order.
public sealed partial class CartelViewUI
{
    const string PlayerPrefSortCriteria = "UI_Cartel_SortCriteria";

    /// <summary>The share of a member who has none.</summary>
    const float NoContribution = -1;

    List<MemberSlot> memberPanels = [];
    UITextBlock uiTextBlockSort = null!;
    UIBorder uiBorderMembersShutter = null!;
    UIStackPanel uiStackPanel = null!;
    SortCriteria sortCriteria = SortCriteria.Trophies;
    bool asyncPopulateActive, fadeInMembers;

    /// <summary>Counts the lists, so that the routine of an earlier one adds no rows to this.</summary>
    int membersRun;

    public enum SortCriteria { Name, Trophies, XP, TroopsDonated, LastActive, DateJoined, RaidBossAttacks, EventPoints }

    static bool IsPlayer(MetaCartelMember member) => member.ProfileID == Profile.GetAnalID();

    // The player's own figures may have changed since the list was fetched.
    static int TrophiesOf(MetaCartelMember member) => IsPlayer(member) ? Profile.Trophies : member.Trophies;

    static long BossAttacksOf(MetaCartelMember member) =>
        IsPlayer(member) ? Profile.Commodity(Commodities.BossAttacks) : member.RaidBossAttacks;

    static long SortKey(MetaCartelMember member, SortCriteria criteria) => criteria switch
    {
        SortCriteria.Trophies => TrophiesOf(member),
        SortCriteria.XP => member.XP,
        SortCriteria.TroopsDonated => member.TroopDonations,
        SortCriteria.LastActive => (IsPlayer(member) ? Profile.GetServerTime() : member.LastActive?.Time)?.Ticks ?? 0,
        SortCriteria.DateJoined => member.Joined?.Time.Ticks ?? 0,
        _ => BossAttacksOf(member),
    };

    void ReadSortCriteria()
    {
        var stored = Prefs.GetString(PlayerPrefSortCriteria);
        if (EnumHelper.Contains<SortCriteria>(stored))
            sortCriteria = Enum.Parse<SortCriteria>(stored);
    }

    void WriteSortCriteria() => Prefs.Set(PlayerPrefSortCriteria, sortCriteria.ToString());

    void PopulateSortBanner() => uiTextBlockSort.Text = TextManager.Msg($"CARTEL_SortType_{sortCriteria}");

    void SetShutterAlpha(float alpha) => uiBorderMembersShutter.Colour = uiBorderMembersShutter.Colour.WithAlpha(alpha);

    void ClearCartelMembers()
    {
        membersRun++;
        asyncPopulateActive = fadeInMembers = false;
        memberPanels = [];
        uiStackPanel.DestroyChildElements();
        uiStackPanel.ForceUpdate();
    }

    void PopulateWithCartelMembers()
    {
        ClearCartelMembers();
        List<MetaCartelMember> members = [.. Profile.CartelMembers ?? []];
        var shares = QuestEventManager.Instance.GetActiveOrLastActiveCartelEvent()?.CalculateContributions(members);
        memberPanels = members.ConvertAll(member => new MemberSlot(
            member, shares?.GetValueOrDefault(member.ProfileID ?? MetaID.None, NoContribution) ?? NoContribution));
        SortCartelMemberList();

        asyncPopulateActive = true;
        MenuController.Instance.StartCoroutine(CreateRows(membersRun));
    }

    /// <summary>One a step: a full cartel at once would be a stutter.</summary>
    Steps CreateRows(int run)
    {
        foreach (var (index, slot) in memberPanels.Index())
        {
            slot.Index = index;
            slot.UI =
                MemberPanel.Create(this, uiStackPanel, slot.Data, slot.EventContribution, index + 1, sortCriteria);
            yield return Wait.EndOfFrame;
            if (run != membersRun)
                yield break;
        }

        (asyncPopulateActive, fadeInMembers) = (false, true);
    }

    /// <summary>Members who are level keep their order.</summary>
    void SortCartelMemberList() => memberPanels = [.. sortCriteria switch
    {
        SortCriteria.Name =>
            memberPanels.OrderBy(slot => $"{slot.Data.Name}", StringComparer.InvariantCultureIgnoreCase),
        SortCriteria.EventPoints => memberPanels.OrderByDescending(slot => slot.EventContribution),
        _ => memberPanels.OrderByDescending(slot => SortKey(slot.Data, sortCriteria)),
    }];

    void OnClickSort()
    {
        if (asyncPopulateActive)
            return;

        sortCriteria = sortCriteria == SortCriteria.EventPoints ? SortCriteria.Name : sortCriteria + 1;
        WriteSortCriteria();
        PopulateSortBanner();
        SortCartelMemberList();

        uiStackPanel.ReOrderChildren([.. memberPanels.Select(slot => slot.Index)]);
        foreach (var (index, slot) in memberPanels.Index())
        {
            slot.Index = index;
            slot.UI?.PopulateForSortCriteria(index + 1, sortCriteria);
        }

        uiStackPanel.ForceUpdate();
    }

    /// <param name="EventContribution">The member's share of the cartel's event, from 0 to 1.</param>
    sealed record MemberSlot(MetaCartelMember Data, float EventContribution)
    {
        /// <summary>Where its row stands among the list's children.</summary>
        public int Index { get; set; }

        public MemberPanel? UI { get; set; }
    }
}
