using System.Text.Json;
using System.Text.Json.Serialization;
using Engine.Maths;

namespace Foundation.VibrationMessaging;

/// <summary>A curve as the list of its keys: [{"Time":0,"Value":65},{"Time":1,"Value":110}]. Tangents may follow.</summary>
sealed class CurveJsonConverter : JsonConverter<Curve>
{
    public override Curve Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
        new(JsonSerializer.Deserialize<CurveKey[]>(ref reader, options));

    public override void Write(Utf8JsonWriter writer, Curve curve, JsonSerializerOptions options) =>
        JsonSerializer.Serialize(writer, curve.Keys.ToArray(), options);
}
