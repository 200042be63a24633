using System.Numerics;
using System.Text.Json;

namespace Core.Gameplay;

/// <summary>Reads the numbers x, y, z and w of a JSON object and ignores its other members.</summary>
static class NumberMembers
{
    /// <param name="w">Its value when it is missing. A value that is no object at all gives 0, 0, 0 and this.</param>
    public static Vector4 Read(ref Utf8JsonReader reader, float w)
    {
        var result = new Vector4(0, 0, 0, w);
        if (reader.TokenType != JsonTokenType.StartObject)
        {
            reader.Skip();
            return result;
        }

        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            int place = reader.ValueSpan.Length == 1 ? "xyzw"u8.IndexOf(reader.ValueSpan[0]) : -1;
            reader.Read();
            if (place >= 0) result[place] = reader.TokenType == JsonTokenType.Number ? (float)reader.GetDouble() : 0;
            reader.Skip();
        }

        return result;
    }

    public static void Deconstruct(this Vector4 v, out float x, out float y, out float z, out float w) =>
        (x, y, z, w) = (v.X, v.Y, v.Z, v.W);
}
