namespace Dravon.Engine;

/// <summary>
/// Japanese may go on in a new line almost anywhere, but reads best when no word is cut. Most phrases begin with
/// something else than hiragana and end with small words written in it, so that no dictionary is needed.
/// </summary>
public static class JapanesePhrases
{
    const string Ends = "!,-.:;?、。，．：；！？…’”）〕］｝〉》」』】を\u200B";
    const string Openings = "([‘“（〔［｛〈《「『【";

    /// <summary>Before a Chinese character these belong to its word, as in お茶 and 受け取る.</summary>
    const string WithinWords = "おごきぎしちびみりえけげせめれべ";

    /// <summary>Whether a reader would choose this break, which must be allowed.</summary>
    public static bool Begin(int character, int previous) =>
        Openings.Contains((char)character)
        || Ends.Contains((char)previous)
        || (IsHiragana(previous) && !IsHiragana(character)
            && !(character is >= '一' and <= '龯' && WithinWords.Contains((char)previous)));

    /// <summary>Whether a line should end with its last phrase, although that leaves a part of it empty.</summary>
    public static bool Fill(int lengthOfPhrases, int lengthOfLine) => lengthOfPhrases * 3 >= lengthOfLine;

    static bool IsHiragana(int code) => code is >= 'ぁ' and <= 'ゖ';
}
