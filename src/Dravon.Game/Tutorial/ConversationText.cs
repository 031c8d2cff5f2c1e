namespace Dravon;

/// <summary>Reads what the guides say: lines between "&lt;SWAP&gt;", pages between "&lt;cr&gt;", and their tokens.</summary>
public static class ConversationText
{
    public static string[] Pieces(string conversation) => conversation.Split("<SWAP>");

    /// <summary>The sides take turns unless a line names its own. A skin stays until another is named.</summary>
    /// <param name="pieces">Texts or their keys. An empty one says nothing, but takes its turn.</param>
    public static List<Line> Script(IEnumerable<string> pieces, int startSide)
    {
        List<Line> lines = [];
        var (side, skinID) = (startSide, "");
        foreach (var piece in pieces)
        {
            if (piece.Length > 0)
            {
                var text = TextManager.MsgOrText(piece);
                if (ExtractToken(ref text, "<SKIN:") is { } named)
                    side = int.TryParse(named, out var number) && number == 1 ? 1 : 0;
                skinID = ExtractToken(ref text, "<SKINID:") ?? skinID;
                lines.Add(new Line(text, side, skinID));
            }

            side = 1 - side;
        }

        return lines;
    }

    /// <summary>The pages of a line.</summary>
    public static string[] ParseMessage(string line) => Array.ConvertAll(
        line.Split(["<cr>", "<CR>"], StringSplitOptions.RemoveEmptyEntries),
        page => page is ['\n', _, ..] ? page[1..] : page);

    /// <summary>Cuts the first token that begins so out of the text.</summary>
    /// <returns>Its value; null if there is none.</returns>
    public static string? ExtractToken(ref string text, string prefix)
    {
        var start = text.IndexOf(prefix, StringComparison.Ordinal);
        var end = start < 0 ? -1 : text.IndexOf('>', start + prefix.Length);
        if (end < 0)
            return null;

        var value = text[(start + prefix.Length)..end];
        text = text.Remove(start, end + 1 - start);
        return value;
    }

    /// <summary>What one character says before the next comes on.</summary>
    /// <param name="Side">0 is the left, 1 the right.</param>
    /// <param name="SkinID">Empty for the usual guide.</param>
    public readonly record struct Line(string Text, int Side, string SkinID);
}
