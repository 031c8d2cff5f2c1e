using System.Globalization;
using System.Text;

namespace Dravon;

/// <summary>Fills the text of a chat line or a letter with the strings that came with it.</summary>
/// <remarks>
/// A token is "&lt;Name:argument&gt;". The strings come from outside, so whatever they hold, the work is bounded and
/// nothing throws.
/// </remarks>
public static class ChatMessageTokeniser
{
    const int DeepestTag = 4, MostInsertions = 64;

    /// <param name="tokenIndexBase">The string that a token's index 0 names.</param>
    public static Expansion ExpandTokens(string text, int tokenIndexBase, MetaUTF8String[]? strings) =>
        new Expander(tokenIndexBase, strings ?? []).Expand(text, depth: 0);

    /// <summary>For a text without strings, which can only name colours.</summary>
    public static Expansion ExpandColours(string text)
    {
        var panelColour = ExpandTokens_PanelColour(ref text);
        var textColour = ExpandTokens_TextColour(ref text);
        return new Expansion(text) { TextColour = textColour, PanelColour = panelColour };
    }

    /// <returns>Where the token begins; -1 if there is none that is closed.</returns>
    static int FindNextToken(string text, int startIndex, string token, out int endIndex)
    {
        var start = text.IndexOf(token, startIndex, StringComparison.Ordinal);
        endIndex = start < 0 ? -1 : text.IndexOf('>', start);
        return endIndex < 0 ? -1 : start;
    }

    /// <summary>Replaces each token of a kind. What is put in is not searched again.</summary>
    /// <param name="replacement">Gets the argument. Null leaves this token and all later ones as they are.</param>
    static void Replace(string token, ref string text, Func<string, string?> replacement)
    {
        for (var from = 0; FindNextToken(text, from, token, out var end) is >= 0 and var start;)
        {
            if (replacement(text[(start + token.Length)..end]) is not { } filling)
                return;

            text = string.Concat(text.AsSpan(0, start), filling, text.AsSpan(end + 1));
            from = start + filling.Length;
        }
    }

    static Colour? ExpandTokens_TextColour(ref string text) => ExpandTokens_GenericColour("<TCol:", ref text);

    static Colour? ExpandTokens_PanelColour(ref string text) => ExpandTokens_GenericColour("<PCol:", ref text);

    static Colour? ExpandTokens_GenericColour(string tokenPrefix, ref string text)
    {
        Colour? colour = null;
        Replace(tokenPrefix, ref text, digits =>
        {
            if (digits.Length == 6 && int.TryParse(digits, NumberStyles.AllowHexSpecifier, null, out var rgb))
                colour = Colour.FromBytes((byte)(rgb >> 16), (byte)(rgb >> 8), (byte)rgb);
            return "";
        });
        return colour;
    }

    /// <summary>The finished text, and what its tokens have said beside it.</summary>
    public sealed record Expansion(string Text)
    {
        public Colour? TextColour { get; init; }

        public Colour? PanelColour { get; init; }

        public string CardFID { get; init; } = "";

        public string MissionUID { get; init; } = "";

        public int MissionStage { get; init; }

        public string ButtonText { get; init; } = "";
    }

    sealed class Expander(int tokenIndexBase, MetaUTF8String[] strings)
    {
        int insertionsLeft = MostInsertions;

        /// <summary>Raw text comes last, so that no other kind of token is looked for in what a player wrote.</summary>
        public Expansion Expand(string text, int depth)
        {
            var button = TakeLast("<Button:", ref text, label => label);
            var card = TakeLast("<CardFID:", ref text, StringAt);
            var textColour = ExpandTokens_TextColour(ref text);
            var panelColour = ExpandTokens_PanelColour(ref text);
            var mission = TakeLast("<Mission:", ref text, StringAt).Split(':');
            Replace("<Tag:", ref text, index => StringAt(index) is not { } key ? null
                : depth < DeepestTag && insertionsLeft-- > 0 ? Expand(TextManager.MsgOrText(key), depth + 1).Text
                : "");
            ExpandTokens_TroopDonations(ref text);
            Replace("<RawText:", ref text, index => StringAt(index) is not { } raw ? null
                : insertionsLeft-- > 0 ? raw
                : "");

            return new Expansion(text)
            {
                TextColour = textColour,
                PanelColour = panelColour,
                CardFID = card,
                MissionUID = mission[0],
                MissionStage = int.TryParse(mission.ElementAtOrDefault(1), out var stage) ? stage : 0,
                ButtonText = button,
            };
        }

        static string TakeLast(string token, ref string text, Func<string, string?> read)
        {
            var last = "";
            Replace(token, ref text, argument =>
            {
                if (read(argument) is not { } value)
                    return null;

                last = value;
                return "";
            });
            return last;
        }

        int? PositionOf(string index) =>
            int.TryParse(index, out var n) && (long)tokenIndexBase + n is >= 0 and var at && at < strings.Length
                ? (int)at
                : null;

        string? StringAt(string index) => PositionOf(index) is { } at ? strings[at]?.Text ?? "" : null;

        void ExpandTokens_TroopDonations(ref string text)
        {
            const string Token = "<TroopDonations:";
            var start = FindNextToken(text, 0, Token, out var end);
            if (start < 0 || PositionOf(text[(start + Token.Length)..end]) is not { } first)
                return;

            var list = new StringBuilder();
            foreach (var entry in strings.AsSpan(first))
            {
                if (!Pairs.TryParse(entry?.Text, out var troop, out var count))
                    break;

                var name = TextManager.MsgOrText(CardDefinitionManager.TitleKeyOf(troop.Split('_')[0]));
                list.Append(list.Length > 0 ? "\n" : "").Append(TextManager.Msg(
                    "NUMBERFORMAT_Count", ("<VALUE>", MenuMode_Helpers.FormatNumber(count)), ("<NAME>", name)));
            }

            text = text.Remove(start, end + 1 - start) + list;
        }
    }
}
