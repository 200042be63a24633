using System.Text.Json;

namespace Foundation;

/// <summary>The events of one request, in their order.</summary>
public readonly record struct EventBatch(IReadOnlyList<SerializedEvent> Events)
{
    /// <summary>An object with an array of events for each event name, in the order in which the names first come up.</summary>
    public byte[] ToJson()
    {
        using var body = new MemoryStream();
        using (var writer = new Utf8JsonWriter(body))
        {
            writer.WriteStartObject();
            foreach (var sameName in Events.GroupBy(static evt => evt.EventName))
            {
                writer.WriteStartArray(sameName.Key);
                foreach (var evt in sameName) writer.WriteRawValue(evt.Content, skipInputValidation: true);
                writer.WriteEndArray();
            }

            writer.WriteEndObject();
        }

        return body.ToArray();
    }

    public override string ToString() =>
        string.Join(", ", Events.Select(static evt => $"{evt.EventName}_{evt.EventId}_{evt.Timestamp}"));
}
