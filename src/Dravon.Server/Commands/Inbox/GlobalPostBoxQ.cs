namespace Dravon.Server;

/// <summary>The look into the inbox that every boot takes.</summary>
sealed class GlobalPostBoxQ : PostBox;
