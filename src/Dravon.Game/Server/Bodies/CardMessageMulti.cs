/*
 * Carries command arguments in three optional lists: texts, numbers and ids. Each constructor
 * chains down to the parameterless one, whose base constructor stamps the session, and then fills
 * only the lists it was given. A list that was not given stays null, while one given as [] is
 * present but empty. The ids are turned into text by AddIDs.
 */
using System.Text.Json.Serialization;

namespace Dravon;

/// <summary>
/// The body of most commands: texts, numbers and ids, to which each command gives a meaning by position.
/// </summary>
public sealed class CardMessageMulti() : CardMessageRequest
{
    [JsonPropertyName("strs")]
    public string[]? Strs;

    [JsonPropertyName("ints")]
    public int[]? Ints;

    public string[]? UIDs;

    /// <summary>
    /// A single text becomes a list of one, so it sits at position 0 just like the first of many.
    /// </summary>
    public CardMessageMulti(string text) : this() => Strs = [text];

    public CardMessageMulti(string text, int number) : this(text) => Ints = [number];

    /// <summary>
    /// The array is kept as it is, not copied, so the body shares it with the caller.
    /// </summary>
    public CardMessageMulti(string text, int[] numbers) : this(text) => Ints = numbers;

    public CardMessageMulti(string text, IEnumerable<MetaID> ids) : this(text) => AddIDs(ids);

    public CardMessageMulti(string[] texts) : this() => Strs = texts;

    public CardMessageMulti(string[] texts, int number) : this(texts) => Ints = [number];

    public CardMessageMulti(string[] texts, int[] numbers) : this(texts) => Ints = numbers;

    /// <summary>
    /// Callers with nothing to say in one list pass [] there to reach this overload, as in ([],
    /// [scope], [id]).
    /// </summary>
    public CardMessageMulti(string[] texts, int[] numbers, IEnumerable<MetaID> ids) : this(texts, numbers) =>
        AddIDs(ids);

    public CardMessageMulti(int number) : this() => Ints = [number];

    public CardMessageMulti(int number, string text) : this(number) => Strs = [text];

    public CardMessageMulti(int[] numbers) : this() => Ints = numbers;

    public CardMessageMulti(IEnumerable<MetaID> ids) : this() => AddIDs(ids);

    public CardMessageMulti(MetaID id) : this() => AddIDs([id]);

    public CardMessageMulti(MetaID first, MetaID second) : this() => AddIDs([first, second]);

    public CardMessageMulti(MetaID id, int number) : this(id) => Ints = [number];

    public CardMessageMulti(MetaID id, string text) : this(id) => Strs = [text];

    public CardMessageMulti(MetaID id, string[] texts) : this(id) => Strs = texts;

    /// <summary>
    /// The target comes first and the others follow in their order: id 7 with ids 8 and 9 gives 7,
    /// 8, 9.
    /// </summary>
    public CardMessageMulti(MetaID id, IEnumerable<MetaID> ids) : this() => AddIDs([id, .. ids]);

    public CardMessageMulti(MetaID id, IEnumerable<MetaID> ids, int[] numbers) : this(id, ids) => Ints = numbers;

    public CardMessageMulti(MetaID id, IEnumerable<MetaID> ids, int[] numbers, string text) : this(id, ids, numbers) =>
        Strs = [text];

    /// <summary>Replaces the ids.</summary>
    public void AddIDs(IEnumerable<MetaID> ids) => UIDs = [.. ids.Select(id => id.ToString())];
}
