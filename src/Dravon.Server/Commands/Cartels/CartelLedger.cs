namespace Dravon.Server;

/// <summary>
/// How a player's world of cartels differs from the invented one, and what its captains are about to do.
/// </summary>
public sealed class CartelLedger
{
    /// <summary>By cartel: those that the player has founded or edited.</summary>
    public Dictionary<string, Charter> Charters = [];

    /// <summary>By captain: those who have come, gone or changed their rank.</summary>
    public Dictionary<string, Seat> Seats = [];

    public MetaCartelRank OwnRank = MetaCartelRank.Member;
    public DateTime OwnJoined;

    public List<Appointment> Agenda = [];

    /// <summary>The player's last request for troops, and who has answered it.</summary>
    public MetaID? TroopRequest;

    public List<MetaID> Donors = [];

    /// <summary>When the cartel last set out after a call for help with the boss.</summary>
    public DateTime LastCall;

    /// <summary>A player without a cartel is invited once.</summary>
    public bool Scouted;

    /// <summary>The cartels that the last season put into the hall of fame.</summary>
    public MetaID[] Champions = [];

    /// <summary>Stored as numbers, so each keeps its own.</summary>
    public enum Errand { InvitePlayer, AnswerPlayer, AnswerInvitation, Apply, GiveTroops, HelpWithBoss }

    /// <param name="subject">The cartel or captain that it is about.</param>
    public void Schedule(DateTime at, Errand errand, MetaID? subject = null) => Agenda.Add(new(at, errand, subject));

    public sealed record Charter(string Name, string Motto, int Icon, MetaCartel.Accessibility Access, int MinTrophies);

    /// <param name="CartelID">Null for one who sails alone.</param>
    public sealed record Seat(MetaID? CartelID, MetaCartelRank Rank, DateTime Joined);

    public sealed record Appointment(DateTime At, Errand Errand, MetaID? Subject);
}
