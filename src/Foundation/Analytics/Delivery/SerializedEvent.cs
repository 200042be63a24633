using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Foundation;

/// <summary>
/// An analytics event as JSON, on its way to the collector. Events of the same moment keep the order of their ids.
/// </summary>
public sealed class SerializedEvent(string eventId, string eventName, long timestamp, byte[] content)
    : IComparable<SerializedEvent>
{
    const int ShortestName = 2;
    const int ShortestContent = 9;

    /// <summary>Unique within this install.</summary>
    public string EventId { get; } = eventId;

    public string EventName { get; } = eventName;

    /// <summary>UTC, in Unix milliseconds.</summary>
    public long Timestamp { get; } = timestamp;

    /// <summary>A JSON object in UTF-8.</summary>
    public byte[] Content { get; } = content;

    public string FileName { get; } = $"{eventName}_{eventId}.txt";

    /// <summary>The file's form: an object whose "m_contentStr" holds the event's JSON as a text.</summary>
    public static SerializedEvent FromRecord(byte[] record)
    {
        using var json = JsonDocument.Parse(record);
        var root = json.RootElement;
        long.TryParse(Text("TimestampStr"), CultureInfo.InvariantCulture, out long timestamp);
        byte[] content = Encoding.UTF8.GetBytes(Text("m_contentStr"));
        var evt = new SerializedEvent(Text("EventId"), Text("EventName"), timestamp, content);
        return evt.IsValid() ? evt : throw new InvalidDataException($"Loaded event from cache is invalid: {evt}");

        string Text(string name) => root.TryGetProperty(name, out var value) ? value.GetString() ?? "" : "";
    }

    public byte[] ToRecord() => JsonSerializer.SerializeToUtf8Bytes(new
    {
        EventId,
        EventName,
        TimestampStr = StrUtil.ToStringFast(Timestamp),
        m_contentStr = Encoding.UTF8.GetString(Content),
    });

    public int CompareTo(SerializedEvent? other)
    {
        if (other == null) return 1;
        int byTime = Timestamp.CompareTo(other.Timestamp);
        return byTime != 0 ? byTime : string.CompareOrdinal(EventId, other.EventId);
    }

    public override string ToString() => $"EventId: {EventId}, EventName: {EventName}, Timestamp: {Timestamp}";

    bool IsValid() =>
        EventId.Length >= ShortestName && EventName.Length >= ShortestName && Timestamp >= 0 && Content.Length >= ShortestContent;
}
