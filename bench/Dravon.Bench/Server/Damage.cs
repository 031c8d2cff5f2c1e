using System.Text;

namespace Dravon.Bench;

/// <summary>Spoils bytes and JSON texts in the ways that disks, wires and careless peers do.</summary>
static class Damage
{
    static readonly string[] Values =
        ["null", "-1", "0", "2147483647", "99999999999999999999", "1.5", "true", "[]", "{}", "[null]", "[[]]"];

    public static byte[] Bytes(byte[] sound, Random chance)
    {
        var bytes = sound.ToList();
        for (var times = chance.Next(1, 4); times > 0 && bytes.Count > 0; times--)
        {
            var at = chance.Next(bytes.Count);
            switch (chance.Next(4))
            {
                case 0:
                    bytes[at] ^= (byte)(1 << chance.Next(8));
                    break;
                case 1:
                    bytes.Insert(at, (byte)chance.Next(256));
                    break;
                case 2:
                    bytes.RemoveRange(at, Math.Min(chance.Next(1, 40), bytes.Count - at));
                    break;
                default:
                    bytes.RemoveRange(at, bytes.Count - at);
                    break;
            }
        }

        return [.. bytes];
    }

    /// <summary>Puts a value of another kind or size in the place of one, at any depth of texts within texts.</summary>
    public static string Field(string json, Random chance)
    {
        var start = json.IndexOfAny([':', '['], chance.Next(json.Length)) + 1;
        var end = json.IndexOfAny([',', '}', ']'], start);
        return start == 0 || end < 0 ? json[..^1] : json[..start] + Values[chance.Next(Values.Length)] + json[end..];
    }

    /// <summary>By a field or by bytes, as chance has it.</summary>
    public static byte[] Text(string json, Random chance) =>
        chance.Next(2) == 0 ? Encoding.UTF8.GetBytes(Field(json, chance)) : Bytes(Encoding.UTF8.GetBytes(json), chance);
}
