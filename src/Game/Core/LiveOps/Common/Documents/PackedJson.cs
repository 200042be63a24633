using System.Text;

namespace Core.LiveOps;

/// <summary>A long setting may come as base64 of its JSON, gzipped or not.</summary>
public static class PackedJson
{
    /// <summary>Plain JSON is returned as it is, and so is, with a warning, what can't be decoded.</summary>
    public static string Decode(string text, string logTag)
    {
        if (text.AsSpan().TrimStart() is [] or ['{' or '[', ..]) return text;
        try
        {
            byte[] bytes = Convert.FromBase64String(text);
            return Encoding.UTF8.GetString(bytes is [0x1F, 0x8B, ..] ? CompressionUtility.Decompress(bytes) : bytes);
        }
        catch (Exception exception) when (exception is FormatException or InvalidDataException)
        {
            Log.Warning($"{logTag} Could not decode a tuning value ({exception.Message}); using it as-is.");
            return text;
        }
    }
}
