namespace Dravon.Server;

/// <summary>Puts a text or a gift into the player's inbox.</summary>
sealed class DebugAddPost : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request is not { Strs: [_, _, var reward, ..], Ints: [var isCard, var autoAction] })
        {
            reply.Fail();
            return;
        }

        var group = isCard != 0 ? MetaMessage.InBoxGroup.Rewards : MetaMessage.InBoxGroup.Default;
        var message = new MetaMessage
        {
            MsgType = isCard != 0 ? MetaMessageType.MsgTypeNewCard : MetaMessageType.MsgTypeNewText,
            Flags = (int)group | (autoAction != 0 ? MetaMessage.AutoActionMask : 0),
            Strs = Array.ConvertAll(request.Strs, text => new MetaUTF8String(text)),
        };
        Inbox.Of(profile).Post(new Inbox.Letter(message, isCard != 0 ? [reward] : []), profile);
    }
}
