using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Core.Gameplay;

/// <summary>Writes a vector as {"x": 1, "y": 2, "z": 3}. Whatever isn't a number reads as 0.</summary>
sealed class VectorJsonConverter : JsonConverter<Vector3>
{
    public override Vector3 Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
    {
        var (x, y, z, _) = NumberMembers.Read(ref reader, w: 0);
        return new Vector3(x, y, z);
    }

    public override void Write(Utf8JsonWriter writer, Vector3 value, JsonSerializerOptions options)
    {
        writer.WriteStartObject();
        writer.WriteNumber("x", value.X);
        writer.WriteNumber("y", value.Y);
        writer.WriteNumber("z", value.Z);
        writer.WriteEndObject();
    }
}
