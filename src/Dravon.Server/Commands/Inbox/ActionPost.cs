namespace Dravon.Server;

/// <summary>Hands over what messages hold, and drops them. One that is gone already is no failure.</summary>
sealed class ActionPost : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) =>
        profile.Grant(Inbox.Of(profile).Take(request.UIDs).SelectMany(letter => letter.Rewards));
}
