namespace Dravon.Server;

/// <summary>Makes a new player, or hands a device the profile that its platform account has secured.</summary>
sealed class CreateProfile : LoginCommand
{
    public override PlayerProfile Run(Request request, ProfileStore profiles, Reply reply)
    {
        var recovered = AccountOf(request) is { } account ? profiles.FindByAccount(account) : null;
        var profile = recovered ?? profiles.Create(ProfileStore.NewID('p'), request.Now);

        // The old secret is known only by its hash, so a recovered profile gets a new one too.
        var secret = Session.NewToken();
        profile.SecretHash = Session.Hash(secret);

        var session = profile.Session.Begin(profile.ID);
        reply.Answer(
            [profile.ID, session, secret, profile.PublicID], [profile.Session.Nonce, recovered == null ? 1 : 0]);
        return profile;
    }
}
