using System.Text.Json;

namespace Dravon;

/// <summary>
/// Reads one line of a reply. What does not fit throws, and the transport turns that into an error value.
/// </summary>
public static class ReplyLine
{
    extension(JsonElement line)
    {
        public MetaMessageResponseID Kind => (MetaMessageResponseID)line.GetProperty("CID").GetInt32();

        public string? DataObject => line.GetProperty("DataObject").GetString();

        /// <summary>The record whose JSON text the line carries.</summary>
        public T Record<T>() => WireJson.Read<T>(line.DataObject ?? "null");

        /// <summary>A command's own answer as lists. Those that the line lacks are empty.</summary>
        public (string[] Strs, int[] Ints) Lists()
        {
            var answer = WireJson.Read<CardMessageResponseGeneric>(line);
            return (answer.Strs ?? [], answer.Ints ?? []);
        }
    }
}
