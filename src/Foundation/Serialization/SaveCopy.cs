using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Engine.Content;
using Engine.Device;

namespace Foundation;

/// <summary>
/// What one file holds of a save: a flat JSON object of texts. Ahead of them stand a checksum of all that follows, and the number of
/// the save. A file that somebody else has written may lack both.
/// </summary>
sealed class SaveCopy
{
    const string ChecksumKey = "save_checksum", NumberKey = "save_number";

    /// <summary>More bytes than checksum and number take.</summary>
    const int LongestStart = 128;

    static ReadOnlySpan<byte> ByteOrderMark => [0xEF, 0xBB, 0xBF];

    public Dictionary<string, string> Values { get; } = new(256, StringComparer.Ordinal);

    /// <summary>Each save has a higher one than the last. 0 if the file has none.</summary>
    public long Number { get; private set; }

    /// <summary>If it isn't, the values before the damage are there.</summary>
    public bool IsWhole => Problem == null;

    /// <summary>The file couldn't be opened, so nothing is known of its content.</summary>
    public bool IsHeld { get; private set; }

    /// <summary>Why the file isn't whole.</summary>
    public Exception? Problem { get; private set; }

    /// <summary>Null if there is no such file.</summary>
    /// <param name="mayWait">Whether to wait a while for another program that holds the file.</param>
    public static SaveCopy? Read(string file, bool mayWait = false)
    {
        if (!File.Exists(file)) return null;
        var copy = new SaveCopy { IsHeld = true };
        byte[] bytes = [];
        try
        {
            bytes = mayWait ? SafeFile.OpenPatiently(() => File.ReadAllBytes(file)) : SafeFile.Read(file);
            copy.IsHeld = false;
            copy.ReadJson(bytes);
        }
        catch (Exception exception)
        {
            // Never the content: it belongs to the player, and the log goes to crash reports.
            string text = $"Failed to read save file {Path.GetFileName(file)}, {bytes.Length} bytes.";
            copy.Problem = new InvalidDataException(text, exception);
        }

        return copy;
    }

    /// <summary>The number of the save alone, which stands at its beginning. 0 if that can't be read.</summary>
    public static long ReadNumber(string file)
    {
        Span<byte> start = stackalloc byte[LongestStart];
        try
        {
            using var stream = File.Open(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
            int length = stream.ReadAtLeast(start, start.Length, throwOnEndOfStream: false);
            var reader = new Utf8JsonReader(start[..length], isFinalBlock: false, state: default);
            while (reader.Read())
            {
                if (reader.TokenType == JsonTokenType.PropertyName && reader.ValueTextEquals(NumberKey))
                    return reader.Read() && reader.TokenType == JsonTokenType.Number ? reader.GetInt64() : 0;
            }

            return 0;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException or FormatException) { return 0; }
    }

    public static byte[] ToJson(IEnumerable<KeyValuePair<string, string>> values, long number)
    {
        var texts = TextMap.ToJson(values)[1..];
        string comma = texts.Contains((byte)':') ? "," : "";
        byte[] rest = [.. Encoding.ASCII.GetBytes($",\n    \"{NumberKey}\": {number}{comma}"), .. texts];
        return [.. Encoding.ASCII.GetBytes($"{{\n    \"{ChecksumKey}\": {ChecksumOf(rest)}"), .. rest];
    }

    static uint ChecksumOf(ReadOnlySpan<byte> bytes)
    {
        Span<byte> hash = stackalloc byte[SHA256.HashSizeInBytes];
        SHA256.HashData(bytes, hash);
        return BinaryPrimitives.ReadUInt32LittleEndian(hash);
    }

    void ReadJson(ReadOnlySpan<byte> bytes)
    {
        if (bytes.StartsWith(ByteOrderMark)) bytes = bytes[ByteOrderMark.Length..];
        var reader = new Utf8JsonReader(bytes);
        reader.Read();
        if (reader.TokenType != JsonTokenType.StartObject) throw new InvalidDataException("The file holds no JSON object.");

        // The format is flat: members of an object inside count like any other.
        string key = "";
        bool? isAsWritten = null;
        while (reader.Read())
        {
            switch (reader.TokenType)
            {
                case JsonTokenType.PropertyName:
                    key = reader.GetString()!;
                    break;
                case JsonTokenType.Number when key == ChecksumKey:
                    isAsWritten = reader.TryGetUInt32(out uint checksum) && checksum == ChecksumOf(bytes[(int)reader.BytesConsumed..]);
                    break;
                case JsonTokenType.Number when key == NumberKey:
                    Number = reader.GetInt64();
                    break;
                case JsonTokenType.String:
                    Values[key] = reader.GetString()!;
                    break;
                case JsonTokenType.Number:
                    Values[key] = Encoding.ASCII.GetString(reader.ValueSpan);
                    break;
                case JsonTokenType.True or JsonTokenType.False:
                    Values[key] = reader.GetBoolean() ? "1" : "0";
                    break;
                case JsonTokenType.Null:
                    Log.Exception(new InvalidDataException($"Failed to read value for key {key}, value is null"));
                    break;
            }
        }

        if (!(isAsWritten ?? Number == 0))
            throw new InvalidDataException("The file isn't as it was written.");
    }
}
