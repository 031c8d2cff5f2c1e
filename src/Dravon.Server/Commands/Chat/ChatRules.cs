namespace Dravon.Server;

/// <summary>What a player may write into a chat.</summary>
static class ChatRules
{
    public static string[] TextsOf(Request request) =>
        [.. Enumerable.Range(0, request.Strs.Length).Select(position => request.PlayerText(position)!)];

    /// <returns>Null for a line that the player has typed and may post.</returns>
    public static string? ObjectionToTyped(string[] texts, PlayerProfile profile) =>
        texts is not [ChatKeys.Typed, var text] || text.IsInvisible || !Fits(text, profile)
            ? "no such line"
        : profile.Record.ChatBanUntil?.Time > profile.Now ? "banned from chat"
        : null;

    public static bool Fits(string text, PlayerProfile profile) =>
        text.FitsField(profile.Data.Tunables.ChatMaxMessageLength);
}
