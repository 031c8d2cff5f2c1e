namespace Dravon;

/// <summary>The client's copy of the post box: one list of messages for each group.</summary>
public sealed class InboxStore
{
    readonly List<MetaMessage>[] inboxes = [[], [], []];
    readonly List<MetaMessage> emptyList = [];

    /// <summary>The live list; an empty one for a group that does not exist.</summary>
    public List<MetaMessage> GetMessages(int group) => (uint)group < inboxes.Length ? inboxes[group] : GetEmptyList();

    public List<MetaMessage> GetEmptyList()
    {
        emptyList.Clear();
        return emptyList;
    }

    /// <summary>A message of its group with the same id is replaced. Unknown groups count as the default one.</summary>
    public void AddMessage(MetaMessage msg)
    {
        var group = msg.InboxGroup < inboxes.Length ? msg.InboxGroup : (int)MetaMessage.InBoxGroup.Default;
        if (FindMessageIndex(msg.InternalID, group, out var index))
            inboxes[group][index] = msg;
        else
            inboxes[group].Add(msg);
    }

    public bool FindMessageIndex(MetaID? uid, int group, out int index)
    {
        index = GetMessages(group).FindIndex(message => message.InternalID == uid);
        return index >= 0;
    }

    public bool FindMessageGroupIndex(MetaID? uid, out int group, out int index)
    {
        for (group = 0; group < inboxes.Length; group++)
        {
            if (FindMessageIndex(uid, group, out index))
                return true;
        }

        group = index = -1;
        return false;
    }

    public MetaMessage? FindMessage(MetaID? uid) =>
        FindMessageGroupIndex(uid, out var group, out var index) ? inboxes[group][index] : null;

    public void RemoveMessage(MetaID? uid)
    {
        if (FindMessageGroupIndex(uid, out var group, out var index))
            inboxes[group].RemoveAt(index);
    }
}
