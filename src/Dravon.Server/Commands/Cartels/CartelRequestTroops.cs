namespace Dravon.Server;

/// <summary>
/// Asks the cartel to fill the free bunks of the headquarters, and starts the wait for the next request.
/// </summary>
sealed class CartelRequestTroops : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var text = request.PlayerText(0) ?? "";
        var timer = profile.Card(MiscCards.TroopRequest);
        if (!profile.Context.GetHQTroopInfo(profile.Troops, out var used, out var limit)
            || !text.FitsField(profile.Data.Tunables.TroopMaxRequestMessageLength))
            reply.Refuse(CartelMembership.NotPermitted);
        else if (timer.UnderConstruction(profile.Context))
            reply.Refuse(Refusals.Running);
        else if (used < limit)
            Ask(profile, text, limit - used, timer);
    }

    static void Ask(PlayerProfile profile, string text, int slots, MetaCard timer)
    {
        var chat = CartelChat.Of(profile);
        chat.Remove(profile.Ledger.TroopRequest ?? MetaID.None);
        CartelTroops.Expect(profile, chat.AskForTroops(ChatAuthor.Of(profile), profile.Now, text, slots), slots);
        timer.LevelUpTime = new ServerTime(profile.Now.AddMinutes(profile.Data.Rules.Cartels.TroopRequestMinutes));
    }
}
