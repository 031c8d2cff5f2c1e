namespace Dravon.Server;

/// <summary>Begins a new session for the device that knows a profile's secret, and so ends the old one.</summary>
sealed class LogIn : LoginCommand
{
    public override PlayerProfile? Run(Request request, ProfileStore profiles, Reply reply)
    {
        var id = new MetaID(request.SessionID);
        if (request.UIDs is not [{ Valid: true } secret] || !id.IsProfile
            || profiles.FindPlayed(id) is not { } profile || !profile.HasSecret(secret))
        {
            reply.Fail();
            return null;
        }

        var link = Account.LinkOf(AccountOf(request), profile, profiles);
        if (link is Account.Link.ProfileTaken or Account.Link.AccountTaken or Account.Link.BothTaken)
        {
            reply.Fail($"ProfileError{(int)link}");
            return null;
        }

        // A raid does not outlive its session. One that still counted would keep the cartel off its boss.
        profile.State<RunningMission>().Hash = null;
        profile.GrantWhatLevelsBring();
        var session = profile.Session.Begin(profile.ID);
        reply.Answer([session, profile.PublicID], [profile.Session.Nonce]);
        return profile;
    }
}
