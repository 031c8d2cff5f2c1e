namespace Dravon.Cards;

/// <summary>What a chat line says that asks for troops.</summary>
public readonly record struct TroopRequestLine(string Text, int SlotsRemaining, int SlotsTotal)
{
    const int RemainingAt = 2;

    /// <returns>Null for any other line, and for one whose numbers cannot be read.</returns>
    public static TroopRequestLine? Read(MetaChatMessage? line) =>
        line?.Strs is [{ Text: ChatKeys.TroopRequest }, var text, var left, var all, ..]
        && int.TryParse(left?.Text, out var remaining) && int.TryParse(all?.Text, out var total)
            ? new TroopRequestLine(text?.Text ?? "", remaining, total)
            : null;

    /// <summary>Notes in the line that so many of its open slots are taken.</summary>
    public static void Fill(MetaChatMessage line, int slots)
    {
        if (Read(line) is { } request)
            line.Strs![RemainingAt] = new MetaUTF8String($"{Math.Max(request.SlotsRemaining - slots, 0)}");
    }
}
