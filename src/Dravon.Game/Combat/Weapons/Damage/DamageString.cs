namespace Dravon;

/// <summary>A text like "RED=120 ALL%+10 vehicle_ON", taken apart.</summary>
sealed class DamageString
{
    public const string All = "ALL";
    public const string KeySwitch = "_ON";

    /// <summary>In the order in which they act, wherever they stand in the text.</summary>
    static readonly string[] ProcessOperators = ["=", "#+", "#-", "%%", "%+", "%-"];

    static readonly ParsedTexts<DamageString> OfAttackers = new(text => new(text, tokensStay: false));
    static readonly ParsedTexts<DamageString> OfReceivers = new(text => new(text, tokensStay: true));

    /// <param name="tokensStay">A token that holds two operators, like "RED%%+5", is taken by both.</param>
    DamageString(string text, bool tokensStay)
    {
        List<string> tokens = [];
        foreach (var token in text.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (token.Contains(KeySwitch))
                SwitchedKeys.Add(token[..^KeySwitch.Length].ToUpperInvariant());
            else
                tokens.Add(token);
        }

        foreach (var op in ProcessOperators)
            tokens.RemoveAll(token => token.Contains(op) && !(Take(token, op, text) && tokensStay));
    }

    /// <summary>In upper case, like all keys.</summary>
    public List<string> SwitchedKeys { get; } = [];

    public List<Modifier> Modifiers { get; } = [];

    public static DamageString OfAttacker(string text) => OfAttackers[text];

    public static DamageString OfReceiver(string text) => OfReceivers[text];

    bool Take(string token, string op, string text)
    {
        if (Split(token, op) is not [var written, var number])
            return false;

        if (!float.TryParse(number, out var value) || !float.IsFinite(value))
        {
            Log.Error($"Damage string \"{text}\": {token} has no number and is left out");
            return false;
        }

        var key = written.ToUpperInvariant();
        Modifiers.Add(new Modifier(key, op, value, SwitchesKeyOn: key == written));
        return true;
    }

    /// <summary>The plus of an operator stays with the number, as its sign.</summary>
    static string[] Split(string token, string op)
    {
        if (op is not [var mark, '+'])
            return token.Split(op);

        var first = token.IndexOf(mark);
        var rest = token[first..].TrimStart(mark);
        return rest.Contains(mark) ? [] : [token[..first], rest];
    }

    /// <param name="SwitchesKeyOn">The key was written in capitals.</param>
    public readonly record struct Modifier(string Key, string Operator, float Value, bool SwitchesKeyOn);
}
