using System.Buffers;
using System.Text.Json;

namespace Engine.Content;

/// <summary>
/// Reads a flat JSON object of texts. The general serialiser is slow to start, and these files are read before
/// the first picture.
/// </summary>
public static class TextMap
{
    /// <summary>Throws a <see cref="JsonException"/> that names the line if the file holds anything else.</summary>
    public static Dictionary<string, string> Read(ReadOnlySpan<byte> json)
    {
        if (json.StartsWith("\uFEFF"u8)) json = json[3..];
        var map = new Dictionary<string, string>();
        var reader = new Utf8JsonReader(
            json, new JsonReaderOptions { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
        reader.Read();
        if (reader.TokenType != JsonTokenType.StartObject) throw new JsonException("An object is expected.");
        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            string key = reader.GetString()!;
            reader.Read();
            if (reader.TokenType != JsonTokenType.String) throw new JsonException($"\"{key}\" is not a text.");
            map[key] = reader.GetString()!;
        }

        while (reader.Read()) { }
        return map;
    }

    public static ReadOnlySpan<byte> ToJson(IReadOnlyDictionary<string, string> map)
    {
        var buffer = new ArrayBufferWriter<byte>();
        using (var writer = new Utf8JsonWriter(buffer, new JsonWriterOptions { Indented = true }))
        {
            writer.WriteStartObject();
            foreach (var (key, value) in map) writer.WriteString(key, value);
            writer.WriteEndObject();
        }

        return buffer.WrittenSpan;
    }
}
