using System.Buffers;
using System.Diagnostics.CodeAnalysis;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.SignalR;
using Microsoft.AspNetCore.SignalR.Protocol;

namespace ZarederIdeve.Contracts.MessagePackWire;

/// <summary>
/// Refuses messages that no server of the game sends, before they fill the memory: the hub client itself collects a message of any
/// length. The connection ends then, and is made anew.
/// </summary>
public sealed class LimitedHubProtocol(IHubProtocol protocol) : IHubProtocol
{
    /// <summary>Twice the largest save that the server takes.</summary>
    public const int MaxMessageBytes = 8 << 20;

    public string Name => protocol.Name;

    public int Version => protocol.Version;

    public TransferFormat TransferFormat => protocol.TransferFormat;

    public bool TryParseMessage(
        ref ReadOnlySequence<byte> input, IInvocationBinder binder, [NotNullWhen(true)] out HubMessage? message)
    {
        if (protocol.TryParseMessage(ref input, binder, out message)) return true;
        if (input.Length > MaxMessageBytes) throw new InvalidDataException($"A message is longer than {MaxMessageBytes} bytes.");
        return false;
    }

    public void WriteMessage(HubMessage message, IBufferWriter<byte> output) => protocol.WriteMessage(message, output);

    public ReadOnlyMemory<byte> GetMessageBytes(HubMessage message) => protocol.GetMessageBytes(message);

    public bool IsVersionSupported(int version) => protocol.IsVersionSupported(version);
}
