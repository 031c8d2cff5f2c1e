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
    const string WithinWords = "おごきぎしちびみりえけげせめれべいんっ";

    /// <summary>
    /// Where words that the game says often would look like two phrases: もう一度, もう1人, その後, その間, 見た目, 気に入る, 糖みつ湾,
    /// かまど島 and ひじ岬.
    /// </summary>
    const string Joints = "う一 う1 の後 の間 た目 に入 つ湾 ど島 じ岬";

    /// <summary>Small words after which another may begin, as in レベル2に|なる, and letters that begin no ending.</summary>
    const string SmallWords = "はがにもて", Beginnings = "あいくこしすそどなひほまゆ";

    /// <summary>How well a break suits a reader where a phrase begins, as it does after a space.</summary>
    public const int Best = 2;

    /// <summary>How well a break, which must be allowed, suits a reader: from 0, which may cut a word, to the best.</summary>
    public static int Rate(int character, int previous)
    {
        if (Openings.Contains((char)character) || Ends.Contains((char)previous))
            return Best;
        if (!IsHiragana(previous))
            return 0;
        if (IsHiragana(character))
            return SmallWords.Contains((char)previous) && Beginnings.Contains((char)character) ? 1 : 0;

        var isWithinWord = character is >= '一' and <= '龯' && WithinWords.Contains((char)previous);
        return isWithinWord || Joints.AsSpan().IndexOf([(char)previous, (char)character]) >= 0 ? 0 : Best;
    }

    /// <summary>
    /// Whether a line should end at a later break rather than at the one chosen so far. A worse one must make it four
    /// times as long.
    /// </summary>
    public static bool Prefer(int rating, int length, int chosenRating, int chosenLength) =>
        rating >= chosenRating || length > chosenLength * 4;

    static bool IsHiragana(int code) => code is >= 'ぁ' and <= 'ゖ';
}
