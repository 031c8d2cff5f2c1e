namespace Dravon.Server;

/// <summary>The reasons for which commands on cards are refused.</summary>
static class Refusals
{
    public const string NoSuchCard = "no such card";
    public const string WrongCard = "not possible for this card";
    public const string CannotPay = nameof(ResourceErrorType.InsufficientFunds);
    public const string NoBuilder = nameof(ResourceErrorType.InsufficientBuilders);
    public const string AtMaximum = nameof(ResourceErrorType.AtMaximumLevel);
    public const string Running = nameof(ResourceErrorType.UnderConstruction);
    public const string AnotherRunning = nameof(ResourceErrorType.SubContentUnderConstruction);
    public const string Locked = nameof(ResourceErrorType.MissingDependency);
    public const string HasAlready = "the player has it already";
    public const string NoClips = "no clips left today";
    public const string NoRoom = "no room there";
}
