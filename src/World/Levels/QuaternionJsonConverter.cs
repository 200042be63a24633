using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Core.Gameplay;

/// <summary>Writes a rotation as {"x": 0, "y": 0, "z": 0, "w": 1}, which is also what missing members mean.</summary>
sealed class QuaternionJsonConverter : JsonConverter<Quaternion>
{
    public override Quaternion Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
    {
        var (x, y, z, w) = NumberMembers.Read(ref reader, w: 1);
        return new Quaternion(x, y, z, w);
    }

    public override void Write(Utf8JsonWriter writer, Quaternion value, JsonSerializerOptions options)
    {
        writer.WriteStartObject();
        writer.WriteNumber("x", value.X);
        writer.WriteNumber("y", value.Y);
        writer.WriteNumber("z", value.Z);
        writer.WriteNumber("w", value.W);
        writer.WriteEndObject();
    }
}
