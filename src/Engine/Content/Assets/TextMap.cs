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

    /// <exception cref="JsonException">The file holds anything else.</exception>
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
            string key = TextOf(reader);
            reader.Read();
            if (reader.TokenType != JsonTokenType.String) throw new JsonException($"\"{key}\" is not a text.");
            map[key] = TextOf(reader);
        }

        while (reader.Read()) { }
        return map;
    }

    /// <summary>The reader finds bytes that are no letters only now, and doesn't count them as damaged JSON.</summary>
    static string TextOf(in Utf8JsonReader reader)
    {
        try { return reader.GetString()!; }
        catch (InvalidOperationException e) { throw new JsonException(e.Message, e); }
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
