namespace Dravon.Server;

/// <summary>Writes into the cartel's chat: a typed line, a brag, a call for help or a blow at the boss.</summary>
sealed class CartelChatPut2 : Command
{
    const int MostTexts = 8;
    const string CallForHelp = "CARTELMESSAGE_RequestHelp_Mission_Body";

    /// <summary>The keys that the game writes for the player. Joining, leaving and requests are the server's.</summary>
    static readonly string[] Announcements =
        ["CARTELMESSAGE_Brag_", CallForHelp, "CARTELMESSAGE_MissionProgress_"];

    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var texts = ChatRules.TextsOf(request);
        var chat = CartelChat.Of(profile);
        if (chat.CartelID.Length == 0)
        {
            reply.Refuse("not in a cartel");
            return;
        }

        if (!IsAnnouncement(texts, profile) && ChatRules.ObjectionToTyped(texts, profile) is { } objection)
        {
            reply.Refuse(objection);
            return;
        }

        // The cartel hears every call, but answers only one in so many hours.
        if (texts[0] == CallForHelp
            && profile.Now >= profile.Ledger.LastCall.AddHours(profile.Data.Tunables.ChatCartelDelayBetweenHelpRequests))
        {
            profile.Ledger.LastCall = profile.Now;
            profile.Ledger.Schedule(CartelLife.Soon(profile), CartelLedger.Errand.HelpWithBoss);
        }

        chat.Say(ChatAuthor.Of(profile), profile.Now, texts);
    }

    static bool IsAnnouncement(string[] texts, PlayerProfile profile) =>
        texts.Length is > 0 and <= MostTexts
        && Announcements.Any(start => texts[0].StartsWith(start, StringComparison.Ordinal))
        && texts[0].All(letter => char.IsAsciiLetterOrDigit(letter) || letter == '_')
        && texts.All(text => ChatRules.Fits(text, profile));
}
