using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Engine.Logging;

namespace Foundation.Timing;

/// <summary>Asks a time server for the time of day.</summary>
public sealed class NtpClient(string server = NtpClient.DefaultServer, int port = NtpClient.DefaultPort)
{
    public const string DefaultServer = "pool.ntp.org";
    public const int DefaultPort = 123;

    const int MessageLength = 48;

    /// <summary>From 1900, when the servers' time begins, to 1970.</summary>
    const long UnixEpochMs = 2_208_988_800_000;

    public bool IsSynchronized { get; private set; }

    /// <summary>What the clock showed at the last answer; -1 before.</summary>
    public long LastNetworkTime { get; private set; } = -1;

    public void Reset() => (IsSynchronized, LastNetworkTime) = (false, -1);

    /// <summary>A failure is only logged.</summary>
    public async Promise SynchronizeAsync(int timeoutMilliseconds, CancellationToken ct = default)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(ct);
        limit.CancelAfter(timeoutMilliseconds);
        try
        {
            var address = (await Dns.GetHostAddressesAsync(server, limit.Token))[0];
            using var socket = new UdpClient(address.AddressFamily);
            socket.Connect(address, port);
            byte[] request = new byte[MessageLength];
            request[0] = 0x1B; // version 3, from a client
            long sentAt = TimeUtility.UnixMilliseconds;
            await socket.SendAsync(request, limit.Token);
            var answer = await socket.ReceiveAsync(limit.Token);
            long travelMs = (TimeUtility.UnixMilliseconds - sentAt) / 2;
            LastNetworkTime = ReadTime(answer.Buffer) + travelMs;
            IsSynchronized = true;
        }
        catch (Exception exception) when (!ct.IsCancellationRequested)
        {
            EngineLog.Exception(new IOException($"Time server {server} gave no time.", exception.GetBaseException()));
        }
    }

    static long ReadTime(ReadOnlySpan<byte> answer)
    {
        if (answer.Length < MessageLength) throw new InvalidDataException("Failed to receive the NTP response.");
        int leap = answer[0] >> 6;
        int version = answer[0] >> 3 & 7;
        int mode = answer[0] & 7;
        if (leap == 3 || version is not (3 or 4) || mode != 4) throw new InvalidDataException("Invalid or unsynchronized NTP response");
        long seconds = BinaryPrimitives.ReadUInt32BigEndian(answer[40..]);
        long fraction = BinaryPrimitives.ReadUInt32BigEndian(answer[44..]);
        return seconds * 1000 + (fraction * 1000 >> 32) - UnixEpochMs;
    }
}
