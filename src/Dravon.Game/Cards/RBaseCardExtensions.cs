namespace Dravon;

/// <summary>Who holds a resource base, and what it shows.</summary>
/// <remarks>The card's collection is empty for the player's own base; else it has the holder's id and name.</remarks>
public static partial class RBaseCardExtensions
{
    extension(MetaCard card)
    {
        public bool OwnRBase() => card.Type == CardTypes.RBase && card.Collection is null or [];

        public string RBaseOwnerName() => card.Collection switch
        {
            _ when card.Type != CardTypes.RBase => "",
            null or [] => ProfileManager.Instance.GetName(),
            [_, _, var encoded, ..] => ((MetaUTF8String)encoded).Text,
            [_, var plain] => plain,
            [_] => "",
        };

        public string RBaseOwnerID() => card.Collection switch
        {
            _ when card.Type != CardTypes.RBase => "",
            [var holder, ..] => holder,
            null or [] => ProfileManager.Instance.GetProfile().AdminID ?? "",
        };

        public string[] RBaseDisplayResources() =>
            ProfileManager.Instance.Rules.Definition<RBaseCardDefinition>(card)?.DisplayResources ?? [];
    }
}
