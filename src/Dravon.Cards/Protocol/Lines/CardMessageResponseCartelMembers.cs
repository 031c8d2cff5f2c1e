namespace Dravon.Cards;

/// <summary>The line that lists the members of a cartel.</summary>
public sealed class CardMessageResponseCartelMembers : CardMessageResponse
{
    public MetaCartelMember[]? Members;
}
