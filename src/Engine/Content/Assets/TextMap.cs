using System.Buffers;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Engine.Content;

/// <summary>
/// Reads and writes a flat JSON object of texts. The general serialiser is slow to start, and these files are read before
/// the first picture.
/// </summary>
public static class TextMap
{
    /// <summary>No page of the web will show these files, so only what JSON itself asks for is escaped.</summary>
    static readonly JsonWriterOptions s_options = new() { Indented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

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

    public static ReadOnlySpan<byte> ToJson(IEnumerable<KeyValuePair<string, string>> map)
    {
        var buffer = new ArrayBufferWriter<byte>();
        using (var writer = new Utf8JsonWriter(buffer, s_options))
        {
            writer.WriteStartObject();
            foreach (var (key, value) in map) writer.WriteString(key, value);
            writer.WriteEndObject();
        }

        return buffer.WrittenSpan;
    }
}
