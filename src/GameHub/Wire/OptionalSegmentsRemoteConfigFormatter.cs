using MessagePack;
using MessagePack.Formatters;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace ZarederIdeve.Contracts.MessagePackWire;

/// <summary>The one record whose length varies: without segments it has four entries instead of five.</summary>
sealed class OptionalSegmentsRemoteConfigFormatter : IMessagePackFormatter<GetRemoteConfigResponseDto?>
{
    public void Serialize(ref MessagePackWriter writer, GetRemoteConfigResponseDto? value, MessagePackSerializerOptions options)
    {
        if (value == null)
        {
            writer.WriteNil();
            return;
        }

        writer.WriteArrayHeader(value.Segments == null ? 4 : 5);
        writer.Write(value.Version);
        writer.Write(value.NotModified);
        Write(ref writer, value.Values, options);
        Write(ref writer, value.Assignments, options);
        if (value.Segments != null) Write(ref writer, value.Segments, options);
    }

    public GetRemoteConfigResponseDto? Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        if (reader.TryReadNil()) return null;
        options.Security.DepthStep(ref reader);
        var value = new GetRemoteConfigResponseDto();
        for (int key = 0, count = reader.ReadArrayHeader(); key < count; key++)
        {
            switch (key)
            {
                case 0: value.Version = reader.ReadString(); break;
                case 1: value.NotModified = reader.ReadBoolean(); break;
                case 2: value.Values = Read<Dictionary<string, string>>(ref reader, options); break;
                case 3: value.Assignments = Read<List<ExperimentAssignmentDto>>(ref reader, options) ?? []; break;
                case 4: value.Segments = Read<Dictionary<string, string>>(ref reader, options); break;
                default: reader.Skip(); break;
            }
        }

        reader.Depth--;
        return value;
    }

    static void Write<T>(ref MessagePackWriter writer, T value, MessagePackSerializerOptions options) =>
        options.Resolver.GetFormatterWithVerify<T>().Serialize(ref writer, value, options);

    static T? Read<T>(ref MessagePackReader reader, MessagePackSerializerOptions options) =>
        options.Resolver.GetFormatterWithVerify<T>().Deserialize(ref reader, options);
}
