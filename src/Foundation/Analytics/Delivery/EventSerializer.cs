using System.Buffers;
using System.Globalization;
using System.Numerics;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Foundation;

/// <summary>Serializes each analytics event to JSON, once, with a hash tag that the collector verifies.</summary>
public sealed class EventSerializer(ulong hashSeed)
{
    const int StartCapacity = 4096;

    readonly ArrayBufferWriter<byte> m_buffer = new(StartCapacity);

    /// <summary>The text goes into a request, never into a page: only what JSON needs is escaped.</summary>
    readonly Utf8JsonWriter m_writer = new(
        Stream.Null, new JsonWriterOptions { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping });

    /// <param name="includeWrapper">Puts the event into an array under its name, which makes it a batch of its own.</param>
    public SerializedEvent Serialize(AnalyticsEvent evt, bool includeWrapper = false)
    {
        m_buffer.ResetWrittenCount();
        m_writer.Reset(m_buffer);
        if (includeWrapper)
        {
            m_writer.WriteStartObject();
            m_writer.WriteStartArray(evt.event_name);
        }

        m_writer.WriteStartObject();
        WriteHash(evt);
        evt.WriteTo(m_writer);
        m_writer.WriteEndObject();
        if (includeWrapper)
        {
            m_writer.WriteEndArray();
            m_writer.WriteEndObject();
        }

        m_writer.Flush();
        string id = evt.local_event_id ?? evt.event_id;
        return new SerializedEvent(id, evt.event_name, evt.timestamp, m_buffer.WrittenSpan.ToArray());
    }

    void WriteHash(AnalyticsEvent evt)
    {
        string message = $"{{\"session_id\":\"{evt.session_id}\",\"device_id\":\"{evt.device_id}\","
            + $"\"event_name\":\"{evt.event_name}\",\"event_id\":\"{evt.event_id}\",\"timestamp\":{evt.timestamp}}}";
        m_writer.WriteKeyValue("hash", HashManager.CreateHashV2(message, evt.event_id, hashSeed));
        m_writer.WriteKeyValue("hash_version", "2");
    }
}

/// <summary>
/// Computes the short hash tag over an event's ids. It is fast, not cryptographic: it catches accidents and casual forgery.
/// </summary>
public static class HashManager
{
    const int Rotation = 13;
    const int Shift = 32;
    const ulong Multiplier = 0x9E37_79B9_7F4A_7C15;

    /// <param name="key">Not empty.</param>
    /// <param name="seed">What the build and the collector agree on.</param>
    /// <returns>16 hexadecimal digits.</returns>
    public static string CreateHashV2(string message, string key, ulong seed)
    {
        ulong state = seed;
        for (int i = 0; i < message.Length; i++)
        {
            ulong value = message[i] * 31u + key[i % key.Length];
            state = BitOperations.RotateLeft(state, Rotation) ^ value;
        }

        state = (state ^ (state >> Shift)) * Multiplier;
        return (state ^ (state >> Shift)).ToString("x16", CultureInfo.InvariantCulture);
    }
}
