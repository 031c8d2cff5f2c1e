using System.Globalization;
using System.Text;

namespace Dravon;

/// <summary>
/// Prepares Arabic and Hebrew for drawing letter by letter from the left: joined forms, in the order seen.
/// </summary>
static class RightToLeft
{
    const char Tatweel = '\u0640';
    const char Lam = '\u0644';
    const char FirstLamAlef = '\uFEF5';

    /// <summary>The kinds of alef that melt into a lam before them, in the order of their ligatures.</summary>
    const string Alefs = "\u0622\u0623\u0625\u0627";

    const string Brackets = "()[]{}<>«»";

    /// <summary>
    /// A letter's forms follow each other: alone, last, first, middle. One that never joins the next letter has only
    /// the first two.
    /// </summary>
    static readonly Dictionary<char, (char Alone, int Count)> Forms = ListForms();

    public static bool IsRightToLeft(char unit) => unit
        is (>= '\u0590' and <= '\u06FF')
        or (>= '\u0750' and <= '\u077F')
        or (>= '\u08A0' and <= '\u08FF')
        or (>= '\uFB50' and <= '\uFDFF')
        or (>= '\uFE70' and <= '\uFEFF');

    public static bool AppearsIn(ReadOnlySpan<char> text)
    {
        foreach (var unit in text)
        {
            if (IsRightToLeft(unit))
                return true;
        }

        return false;
    }

    /// <summary>The text around stays left to right, and digits become Western ones.</summary>
    public static string Shape(string text)
    {
        var joined = Join(text);
        var shown = new StringBuilder(joined.Length);
        for (var at = 0; at < joined.Length;)
        {
            if (!IsRightToLeft(joined[at]))
            {
                shown.Append(joined[at++]);
                continue;
            }

            var end = EndOfRun(joined, at);
            AppendReversed(shown, joined.AsSpan(at, end - at));
            at = end;
        }

        return shown.ToString();
    }

    static string Join(string text)
    {
        var joined = new StringBuilder(text.Length);
        var joinsBack = false;
        for (var i = 0; i < text.Length; i++)
        {
            var letter = text[i];
            if (IsMark(letter))
            {
                joined.Append(letter);
            }
            else if (letter == Lam && i + 1 < text.Length && Alefs.IndexOf(text[i + 1]) is >= 0 and var alef)
            {
                joined.Append((char)(FirstLamAlef + 2 * alef + (joinsBack ? 1 : 0)));
                joinsBack = false;
                i++;
            }
            else if (Forms.TryGetValue(letter, out var forms))
            {
                var joinsOn = forms.Count == 4 && NextAcceptsJoin(text, i);
                joined.Append((char)(forms.Alone + (joinsOn ? 2 : 0) + (joinsBack ? 1 : 0)));
                joinsBack = joinsOn;
            }
            else
            {
                joined.Append(
                    char.IsDigit(letter) ? (char)('0' + CharUnicodeInfo.GetDecimalDigitValue(letter)) : letter);
                joinsBack = letter == Tatweel && NextAcceptsJoin(text, i);
            }
        }

        return joined.ToString();
    }

    static bool NextAcceptsJoin(string text, int index)
    {
        foreach (var next in text.AsSpan(index + 1))
        {
            if (!IsMark(next))
                return next == Tatweel || (Forms.TryGetValue(next, out var forms) && forms.Count > 1);
        }

        return false;
    }

    /// <summary>
    /// A run takes in spaces, signs and numbers up to its last letter or digit, and brackets that it opened.
    /// </summary>
    static int EndOfRun(string text, int start)
    {
        var end = start + 1;
        var open = 0;
        for (var i = end; i < text.Length && text[i] != '\n'; i++)
        {
            var bracket = Brackets.IndexOf(text[i]);
            if (IsRightToLeft(text[i]) || char.IsAsciiDigit(text[i]))
                end = i + 1;
            else if (char.IsLetter(text[i]))
                break;
            else if (bracket >= 0 && bracket % 2 == 0)
                open++;
            else if (bracket >= 0 && open-- > 0)
                end = i + 1;
        }

        return end;
    }

    static void AppendReversed(StringBuilder shown, ReadOnlySpan<char> run)
    {
        for (var end = run.Length; end > 0;)
        {
            var start = StartOfUnit(run, end - 1);
            var bracket = Brackets.IndexOf(run[start]);
            if (bracket >= 0)
                shown.Append(Brackets[bracket ^ 1]);
            else
                shown.Append(run[start..end]);
            end = start;
        }
    }

    /// <summary>A number and a surrogate pair keep their own order.</summary>
    static int StartOfUnit(ReadOnlySpan<char> run, int last)
    {
        if (char.IsLowSurrogate(run[last]) && last > 0)
            return last - 1;

        var start = last;
        while (start > 0 && char.IsAsciiDigit(run[start]))
        {
            if (char.IsAsciiDigit(run[start - 1]))
                start--;
            else if (start > 1 && run[start - 1] is '.' or ',' or ':' && char.IsAsciiDigit(run[start - 2]))
                start -= 2;
            else
                break;
        }

        return start;
    }

    static bool IsMark(char unit) => char.GetUnicodeCategory(unit) == UnicodeCategory.NonSpacingMark;

    static Dictionary<char, (char, int)> ListForms()
    {
        var forms = new Dictionary<char, (char, int)>
        {
            // The letters that Persian and Urdu add.
            ['\u067E'] = ('\uFB56', 4),
            ['\u0686'] = ('\uFB7A', 4),
            ['\u0698'] = ('\uFB8A', 2),
            ['\u06A9'] = ('\uFB8E', 4),
            ['\u06AF'] = ('\uFB92', 4),
            ['\u06CC'] = ('\uFBFC', 4),
        };

        var next = '\uFE80';
        List('\u0621', "12222424244444222244444444");
        List('\u0641', "4444444224");
        return forms;

        void List(char letter, string counts)
        {
            foreach (var count in counts)
            {
                forms[letter++] = (next, count - '0');
                next += (char)(count - '0');
            }
        }
    }
}
