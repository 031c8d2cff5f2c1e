using System.Text.Json;

namespace Dravon.Engine;

/// <summary>Members of a model's description, most of which may be missing.</summary>
static class GlbElements
{
    extension(JsonElement element)
    {
        public int? Number(string name) => element.TryGetProperty(name, out var value) ? value.GetInt32() : null;

        public string? Text(string name) => element.TryGetProperty(name, out var value) ? value.GetString() : null;

        public JsonElement[] List(string name) =>
            element.TryGetProperty(name, out var list) ? [.. list.EnumerateArray()] : [];

        public int[] Numbers(string name) => Array.ConvertAll(element.List(name), value => value.GetInt32());

        /// <returns>Null unless there are as many as asked for.</returns>
        public float[]? Floats(string name, int count) =>
            element.List(name) is { } values && values.Length == count
                ? Array.ConvertAll(values, value => value.GetSingle())
                : null;
    }
}
