namespace Dravon;

/// <summary>
/// The last list of one chat's lines. It turns each whole list from the server into what is new, changed and gone.
/// </summary>
/// <param name="ignoreHistoric">The first list only sets the baseline: none of its lines counts as new.</param>
public sealed class MetaChatCache(bool ignoreHistoric)
{
    /// <summary>Goes with the next request, so that the server can answer "no change".</summary>
    public string ChatHash { get; private set; } = "";

    /// <summary>Like the other lists it is replaced by each merge, so it is not to be kept.</summary>
    public List<MetaChatMessage> Messages { get; private set; } = [];

    public List<MetaChatMessage> OldMessages { get; private set; } = [];

    public List<MetaChatMessage> NewMessages { get; private set; } = [];

    public List<MetaChatMessage> ModMessages { get; private set; } = [];

    public List<MetaChatMessage> DelMessages { get; private set; } = [];

    public static MetaChatMessage? FindChatMessage(List<MetaChatMessage>? msgs, MetaID? uid) =>
        msgs?.Find(message => message.InternalID == uid);

    public void DeltaChatMessages(MetaChatMessageAll msgs)
    {
        (NewMessages, ModMessages, DelMessages) = ([], [], []);
        if (!string.IsNullOrEmpty(msgs.Hash))
        {
            (ChatHash, OldMessages) = (msgs.Hash, Messages);
            Messages = msgs.Messages?.FindAll(message => message is not null) ?? [];
            DelMessages = OldMessages.FindAll(old => FindChatMessage(Messages, old.InternalID) is null);
            ModMessages =
                Messages.FindAll(line => FindChatMessage(OldMessages, line.InternalID) is { } old && old != line);
            if (!ignoreHistoric)
                NewMessages = Messages.FindAll(line => FindChatMessage(OldMessages, line.InternalID) is null);
        }

        ignoreHistoric = false;
    }
}
