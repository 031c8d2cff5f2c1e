using static Dravon.Cards.MetaCartelRank;
using static Dravon.Cards.MetaMessageResponseID;
using static Dravon.Server.CartelLedger;

namespace Dravon.Server;

/// <summary>Comings and goings: the player's, and those of captains in the player's cartel.</summary>
public static class CartelMembership
{
    internal const string NoSuchCartel = "no such cartel", NotInCartel = "not in a cartel";
    internal const string NotPermitted = "not permitted", TooFewTrophies = "too few trophies";

    /// <summary>Lets the player in and sends the cartel, or refuses.</summary>
    /// <param name="invited">By a letter, which opens a closed cartel and waives its trophies.</param>
    public static void Join(PlayerProfile profile, MetaID cartelID, bool invited, Reply reply)
    {
        var cartel = profile.FindCartel(cartelID);
        var barred = !invited && cartel?.Access == MetaCartel.Accessibility.InviteOnly;
        var refusal = ObjectionToJoining(profile, cartel, invited) ?? (barred ? CartelRules.RequiresInvite : null);
        if (refusal != null)
        {
            reply.Refuse(refusal);
            return;
        }

        Enter(profile, cartelID);
        SendOwnCartel(profile, reply);
    }

    /// <summary>Without asking whether the player may. Whoever is first aboard leads.</summary>
    public static void Enter(PlayerProfile profile, MetaID cartelID)
    {
        var (ledger, alone) = (profile.Ledger, profile.CaptainsOf(cartelID).Count == 0);
        (profile.Record.CartelUID, profile.Record.ReqCartelMsg) = (cartelID, null);
        (ledger.OwnRank, ledger.OwnJoined, ledger.Scouted) = (alone ? Leader : Member, profile.Now, true);
        ledger.Agenda.Clear();
        CartelChat.Of(profile).Say(ChatAuthor.Of(profile), profile.Now, alone ? CartelChat.Created : CartelChat.Joined);
        CartelLife.Welcome(profile, alone);
    }

    internal static void Leave(PlayerProfile profile)
    {
        // Leaders are first among the ranks, so a cartel that has another keeps that one.
        var (ledger, cartelID) = (profile.Ledger, profile.Record.CartelUID);
        if (profile.CaptainsOf(cartelID).MinBy(captain => (profile.SeatOf(captain).Rank, -captain.Trophies)) is { } heir
            && ledger.OwnRank == Leader)
            ledger.Seats[heir.ID] = profile.SeatOf(heir) with { Rank = Leader };

        profile.Record.CartelUID = null;
        ledger.Agenda.Clear();
        CartelBoss.Forget(profile);

        // Empties the chat, which would otherwise be found again by a player who comes straight back.
        CartelChat.Of(profile);
    }

    /// <summary>What keeps the player out of a cartel, whether it is open or not.</summary>
    internal static string? ObjectionToJoining(PlayerProfile profile, MetaCartel? cartel, bool invited) =>
        ObjectionToAnyCartel(profile) ?? (cartel == null ? NoSuchCartel
            : !HasRoom(profile, cartel) ? CartelRules.IsFull
            : !invited && profile.Context.Commodity(Commodities.Trophy) < cartel.MinTrophies ? TooFewTrophies
            : null);

    internal static string? ObjectionToAnyCartel(PlayerProfile profile) =>
        profile.Context.InCartel ? CartelRules.AlreadyInCartel
        : profile.Context.GetHeroXPLevel() < profile.Data.Tunables.CartelMinHeroLevel ? Refusals.Locked
        : null;

    internal static bool HasRoom(PlayerProfile profile, MetaCartel? cartel) =>
        cartel?.NumMembers < profile.Data.Tunables.CartelMaxMembers;

    internal static bool PlayerMay(PlayerProfile profile, MetaCartelPermitIndex right) =>
        profile.Context.InCartel && profile.Data.Tunables.Permits(profile.Ledger.OwnRank, right);

    internal static bool PlayerAnswersRequests(PlayerProfile profile) =>
        profile.Context.InCartel && profile.Ledger.OwnRank is Leader or Elder;

    internal static bool IsShipmate(PlayerProfile profile, Captain captain) =>
        profile.Context.InCartel && profile.SeatOf(captain).CartelID == profile.Record.CartelUID;

    /// <summary>Takes a captain into the player's cartel.</summary>
    internal static void Admit(PlayerProfile profile, Captain captain, DateTime at)
    {
        profile.Ledger.Seats[captain.ID] = new Seat(profile.Record.CartelUID, Member, at);
        CartelChat.Of(profile).Lines.RemoveAll(
            line => line.MsgType == MetaChatType.CartelJoinRequest && line.ProfileID == captain.ID);
        Announce(profile, captain, at, CartelChat.Joined);
    }

    /// <param name="lastWords">The key of the line that tells of it, and its parameters.</param>
    internal static void Dismiss(PlayerProfile profile, Captain captain, DateTime at, params string[] lastWords)
    {
        CartelChat.Of(profile).Lines.RemoveAll(
            line => line.ProfileID == captain.ID && TroopRequestLine.Read(line) != null);
        Announce(profile, captain, at, lastWords);
        profile.Ledger.Seats[captain.ID] = new Seat(null, Unknown, at);
    }

    internal static void Announce(PlayerProfile profile, Captain captain, DateTime at, params string[] texts) =>
        CartelChat.Of(profile).Say(Author(profile, captain), at, texts);

    internal static ChatAuthor Author(PlayerProfile profile, Captain captain) =>
        ChatAuthor.Of(profile.AsMember(captain), profile.FindCartel(profile.SeatOf(captain).CartelID));

    internal static void SendOwnCartel(PlayerProfile profile, Reply reply)
    {
        reply.Send(new CardMessageResponseCartel { CID = ResponseCartel, CartelData = profile.Cartel() });
        reply.Send(new CardMessageResponseCartelMembers
        {
            CID = ResponseCartelMembers,
            Members = [.. profile.CartelMembers()],
        });
    }
}
