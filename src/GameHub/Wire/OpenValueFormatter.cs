using System.Globalization;
using MessagePack;
using MessagePack.Formatters;

namespace ZarederIdeve.Contracts.MessagePackWire;

/// <summary>
/// Values of any type, as in a cloud save. They come from outside, so only plain ones are made, never a type that the data
/// names. Whole numbers are read as long, however short their form on the wire.
/// </summary>
sealed class OpenValueFormatter : IMessagePackFormatter<object?>
{
    public void Serialize(ref MessagePackWriter writer, object? value, MessagePackSerializerOptions options) =>
        PrimitiveObjectFormatter.Instance.Serialize(ref writer, value, options);

    public object? Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        switch (reader.NextMessagePackType)
        {
            case MessagePackType.Array:
                return options.Resolver.GetFormatterWithVerify<List<object?>>().Deserialize(ref reader, options);
            case MessagePackType.Map:
                return options.Resolver.GetFormatterWithVerify<Dictionary<string, object?>>().Deserialize(ref reader, options);
        }

        object? value = PrimitiveObjectFormatter.Instance.Deserialize(ref reader, options);
        return value is byte or sbyte or short or ushort or int or uint or ulong and <= long.MaxValue
            ? Convert.ToInt64(value, CultureInfo.InvariantCulture)
            : value;
    }
}
