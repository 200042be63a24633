using System.Collections.Concurrent;
using MessagePack;
using MessagePack.Formatters;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace ZarederIdeve.Contracts.MessagePackWire;

/// <summary>
/// Reads nil as zero wherever a value type is read through the resolver: dates, enums, and the values of lists and maps. A
/// record's own numbers and booleans are read directly, so nil fails there.
/// </summary>
public sealed class NilTolerantResolver : IFormatterResolver
{
    readonly IFormatterResolver m_inner;
    readonly ConcurrentDictionary<Type, object?> m_cache = new();

    NilTolerantResolver(IFormatterResolver inner) => m_inner = inner;

    public static NilTolerantResolver Over(IFormatterResolver inner) =>
        new(inner ?? throw new ArgumentNullException(nameof(inner)));

    public IMessagePackFormatter<T>? GetFormatter<T>() =>
        (IMessagePackFormatter<T>?)m_cache.GetOrAdd(typeof(T), static (_, inner) => Create<T>(inner), m_inner);

    static object? Create<T>(IFormatterResolver inner)
    {
        if (typeof(T) == typeof(GetRemoteConfigResponseDto)) return new OptionalSegmentsRemoteConfigFormatter();
        var formatter = inner.GetFormatter<T>();
        return formatter != null && default(T) is not null ? new NilTolerantFormatter<T>(formatter) : formatter;
    }

    sealed class NilTolerantFormatter<T>(IMessagePackFormatter<T> inner) : IMessagePackFormatter<T>
    {
        public void Serialize(ref MessagePackWriter writer, T value, MessagePackSerializerOptions options) =>
            inner.Serialize(ref writer, value, options);

        public T Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options) =>
            reader.TryReadNil() ? default! : inner.Deserialize(ref reader, options);
    }
}
