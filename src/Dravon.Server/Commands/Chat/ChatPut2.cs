namespace Dravon.Server;

/// <summary>Writes what the player typed into the global chat.</summary>
sealed class ChatPut2 : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var texts = ChatRules.TextsOf(request);
        if (request.UIDs is not [{ ID: GlobalChat.RoomID }])
            reply.Refuse("no such room");
        else if (ChatRules.ObjectionToTyped(texts, profile) is { } objection)
            reply.Refuse(objection);
        else
            GlobalChat.Of(profile).Say(ChatAuthor.Of(profile), profile.Now, texts);
    }
}
