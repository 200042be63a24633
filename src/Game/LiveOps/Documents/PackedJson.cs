using System.Text;

namespace Core.LiveOps;

/// <summary>A long setting may come as base64 of its JSON, gzipped or not.</summary>
public static class PackedJson
{
    const int MaxUnpackedBytes = 1 << 20;

    /// <summary>Plain JSON is returned unchanged. So is a text that can't be decoded, with a warning.</summary>
    public static string Decode(string text, string logTag)
    {
        if (text.AsSpan().TrimStart() is [] or ['{' or '[', ..]) return text;
        try
        {
            byte[] bytes = Convert.FromBase64String(text);
            if (bytes is [0x1F, 0x8B, ..])
                return Encoding.UTF8.GetString(CompressionUtility.Decompress(bytes, MaxUnpackedBytes));
            return bytes.AsSpan().TrimStart(" \t\r\n"u8) is [(byte)'{' or (byte)'[', ..] ? Encoding.UTF8.GetString(bytes) : text;
        }
        catch (Exception exception) when (exception is FormatException or InvalidDataException)
        {
            Log.Warning($"{logTag} Could not decode a tuning value ({exception.Message}); using it as-is.");
            return text;
        }
    }
}
