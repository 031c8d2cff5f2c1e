namespace Dravon.Cards;

/// <summary>An entry in the list of stored copies of profiles.</summary>
public sealed class MetaProfileClonePeek
{
    public ServerTime? TimeStamp;
    public MetaID? InternalID;
    public MetaUTF8String? Name;
    public int Version, Scope;
}
