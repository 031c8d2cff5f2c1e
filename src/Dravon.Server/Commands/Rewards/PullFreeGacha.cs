namespace Dravon.Server;

/// <summary>Opens a free pack, and starts the wait for the next on the pack's own card.</summary>
sealed class PullFreeGacha : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var data = profile.Data;
        if (request.Strs is not [var id] || !data.Rules.FreePacks.TryGetValue(id, out var pack)
            || data.Definitions.CardDefinition<MiscCardDefinition>(id) is not { } definition
            || profile.Context.GetHQLevel() < data.Tunables.MinLevelForGachaMode)
        {
            reply.Refuse(Refusals.Locked);
            return;
        }

        var timer = profile.Card(id);
        if (timer.LevelUpTime != null)
        {
            reply.Resend(timer.IID);
            reply.Refuse(Refusals.Running);
            return;
        }

        profile.StartUpgrade(timer, TimeSpan.FromSeconds(definition.LevelUpTime));
        reply.Reveal(profile, [pack]);
    }
}
