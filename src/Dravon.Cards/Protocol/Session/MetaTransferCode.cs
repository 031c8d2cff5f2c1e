namespace Dravon.Cards;

/// <summary>The code with which another device can take over a profile.</summary>
public sealed class MetaTransferCode
{
    public const string Prefix = "SG:";
    public const int Digits = 13;

    public string? Code;
    public ServerTime? ValidTill;
}
