using static Dravon.MenuMode_Helpers;

namespace Dravon;

public sealed partial class CartelViewUI
{
    /// <summary>A member's row, with the menu of what the player's rank may do to them.</summary>
    sealed class MemberPanel(CartelViewUI parentObject, MetaCartelMember memberData, float eventContribution)
        : CartelMemberInfoPanel
    {
        /// <summary>A longer absence is a date that was never set.</summary>
        const int LongestAbsenceDays = 10000;

        public static MemberPanel Create(
            CartelViewUI parent, UIStackPanel list, MetaCartelMember member, float share, int position,
            SortCriteria criteria)
        {
            var row = new MemberPanel(parent, member, share);
            row.CreateAndBind(list);
            row.PopulateGeneric(
                member, IsPlayer(member) ? Profile.PersonalLeague : member.League, GetCartelRankAsText(member.Rank),
                showMenu: row.GetMenuOptions().Any());
            row.PopulateForSortCriteria(position, criteria);
            return row;
        }

        public void PopulateForSortCriteria(int position, SortCriteria criteria)
        {
            var own = IsPlayer(memberData);
            var (sprite, value) = criteria switch
            {
                SortCriteria.TroopsDonated => ("Icon_TroopBoost",
                    FormatNumberToMinimal(own ? Profile.Commodity(Commodities.TroopDonations) : memberData.TroopDonations)),
                SortCriteria.LastActive => ("Icon_Time",
                    own ? FormatTimeAgo(TimeSpan.Zero) : Ago(memberData.LastActive)),
                SortCriteria.DateJoined => ("Icon_Time", Ago(memberData.Joined)),
                SortCriteria.RaidBossAttacks => ("Icon_PVP_ATK", FormatNumberToMinimal(BossAttacksOf(memberData))),
                SortCriteria.EventPoints => ("Event_Icons_Points",
                    eventContribution < 0 ? "-" : FormatPercentage(MathF.Round(eventContribution * 1000) / 10)),
                _ => (Commodities.Trophy, FormatNumber(TrophiesOf(memberData))),
            };
            PopulatePosition($"{position}.");
            PopulateCommodity(sprite, value);
        }

        protected override void OnClickMenu(UIControl control)
        {
            var absence = IsPlayer(memberData) ? null : memberData.LastActive?.SpanFromServer();
            var footer = absence is { TotalDays: < LongestAbsenceDays } away
                ? TextManager.Msg("CARTEL_PopUpMenu_LastOnline", ("<VALUE>", FormatTimeAgo(away)))
                : "";
            ModalPopupMenuDialog.FetchDialog().Alive?.InvokeDialog(
                UIUtility.CalculateRenderRect(control, uiSpace: false).Center, $"{memberData.Name}",
                [.. GetMenuOptions().Select(option =>
                    (TextManager.Msg(option.Key), (Action<UIControl>?)(_ => option.Act())))],
                footer);
        }

        static string Ago(ServerTime? time) => time == null ? "-" : FormatTimeAgo(time.AbsSpanFromServer());

        IEnumerable<(string Key, Action Act)> GetMenuOptions()
        {
            if (MayMake(MetaCartelRank.Member))
                yield return ("CARTEL_PopUpMenu_DemoteToMember", () => ChangeRank(MetaCartelRank.Member));
            if (MayMake(MetaCartelRank.Elder))
                yield return ("CARTEL_PopUpMenu_PromoteToElder", () => ChangeRank(MetaCartelRank.Elder));
            if (MayMake(MetaCartelRank.Leader))
                yield return ("CARTEL_PopUpMenu_PromoteToCoLeader", OnMenuPromoteToLeader);
            if (MayMake(MetaCartelRank.Banished))
                yield return ("CARTEL_PopUpMenu_Kick", OnMenuKick);
            if (!IsPlayer(memberData))
                yield return ("CARTEL_PopUpMenu_ViewBase", OnMenuViewBase);
            if (IsOwnCartel)
                yield return ("CARTEL_PopUpMenu_TestBase", OnMenuTestBase);
        }

        bool MayMake(MetaCartelRank rank) =>
            IsOwnCartel && !IsPlayer(memberData) && Tunables.MayChangeRank(OwnRank, memberData.Rank, rank);

        void ChangeRank(MetaCartelRank rank) => CartelHelpers.Ask(
            done => Profile.RequestChangeCartelMemberRank(memberData.InternalID!, rank, done),
            OnServerResponseRequestChangeCartelMemberRank, OnServerResponseRequestChangeCartelMemberRank);

        /// <summary>Also after a refusal: what the rows show was out of date then.</summary>
        void OnServerResponseRequestChangeCartelMemberRank()
        {
            CartelDataManager.Instance.DropCachedMemberLists();
            parentObject.Load(Profile.CartelData!.InternalID!);
        }

        void OnMenuPromoteToLeader() => MenuMode_Helpers.AskToConfirm(
            "CARTEL_PromoteToCoLeader_Title", "CARTEL_PromoteToCoLeader_Message",
            "CARTEL_PromoteToLeader_ButtonText", "CARTEL_PromoteToLeader_ButtonText2",
            () => ChangeRank(MetaCartelRank.Leader));

        void OnMenuKick() => MenuMode_Helpers.ShowMessage(
            "CARTEL_KickPrompt_Title", TextManager.Msg("CARTEL_KickPrompt_Message", ("<NAME>", $"{memberData.Name}")),
            "CARTEL_PopUpMenu_Kick", () => ChangeRank(MetaCartelRank.Banished), onClose: null, grave: true);

        void OnMenuViewBase() => MenuMode_IslandInspector.ShowIslandForPlayer(
            memberData.ProfileID!, playerVisibleLeague: -1, memberData.Trophies);

        void OnMenuTestBase()
        {
            if (IsPlayer(memberData))
                MenuController.Instance.ShowAttackDialog(Tunables.MissionUID_pvpBaseTest, null);
            else
                MenuController.Instance.ShowAttackDialog(Tunables.MissionUID_remoteBaseTest, memberData.ProfileID);
        }
    }
}
