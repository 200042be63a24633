using System.Text.Json;
using MessagePack;
using MessagePack.Resolvers;
using Microsoft.AspNetCore.SignalR;
using Microsoft.AspNetCore.SignalR.Protocol;
using Microsoft.Extensions.Options;
using ZarederIdeve.Contracts.Communication;

namespace ZarederIdeve.Contracts.MessagePackWire;

/// <summary>How both ends of the hub write and read the records: as arrays by their keys, or as JSON by their names.</summary>
public static class WireFormat
{
    public static MessagePackSerializerOptions MessagePackOptions { get; } = MessagePackSerializerOptions.Standard
        .WithResolver(NilTolerantResolver.Over(CompositeResolver.Create([new OpenValueFormatter()], [StandardResolver.Instance])))
        .WithCompression(MessagePackCompression.Lz4Block)
        .WithSecurity(MessagePackSecurity.UntrustedData);

    /// <param name="isBinary">Otherwise JSON.</param>
    public static IHubProtocol CreateProtocol(bool isBinary)
    {
        if (isBinary)
        {
            var binary = new MessagePackHubProtocolOptions { SerializerOptions = MessagePackOptions };
            return new MessagePackHubProtocol(Options.Create(binary));
        }

        var json = new JsonHubProtocolOptions();
        ConfigureJson(json.PayloadSerializerOptions);
        return new JsonHubProtocol(Options.Create(json));
    }

    public static void ConfigureJson(JsonSerializerOptions options) => options.Converters.Add(new OpenValueJsonConverter());

    /// <summary>Builds the formatters of all requests, which the first call of each kind would otherwise wait for.</summary>
    public static void WarmUpSerializers()
    {
        foreach (var request in typeof(IGameHubServer).GetMethods().Select(method => method.GetParameters()[0].ParameterType))
        {
            try
            {
                MessagePackSerializer.Serialize(request, Activator.CreateInstance(request), MessagePackOptions);
            }
            catch (MessagePackSerializationException)
            {
                // The real call fails in the same way, and its caller reports it.
            }
        }
    }
}
