/*
 * Holds one reading of the time and whether there is one yet. SynchronizeAsync takes it from the
 * device's clock and finishes at once; SynchronizeCoroutine asks the server over UDP, going from
 * FindServer to Ask to ReadTime. Both store their result in the same two properties. A failed or
 * cancelled request leaves these as they were, so an earlier reading stays until Reset or the next
 * success.
 */
using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Foundation.Asynchronous;

namespace Foundation.Timing;

/// <summary>Gets the current time from the device or from an NTP server.</summary>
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

    /// <summary>Uses the device's clock, without any network request.</summary>
    /// <returns>The time; -1 if cancelled.</returns>
    public Task<long> SynchronizeAsync(int timeoutMilliseconds, CancellationToken ct = default)
    {
        if (ct.IsCancellationRequested) return Task.FromResult(-1L);
        (IsSynchronized, LastNetworkTime) = (true, TimeUtility.UnixMilliseconds);
        return Task.FromResult(LastNetworkTime);
    }

    /// <summary>Asks the time server, which so learns this device's address. A failure is only logged.</summary>
    public async Task SynchronizeCoroutine(int timeoutMilliseconds, CancellationToken ct = default)
    {
        if (ct.IsCancellationRequested || await FindServer(ct) is not { } address) return;
        try
        {
            LastNetworkTime = await Ask(address, TimeSpan.FromMilliseconds(timeoutMilliseconds), ct);
            IsSynchronized = true;
        }
        catch (OperationCanceledException) when (ct.IsCancellationRequested)
        {
            Log.Message("NTP socket cancellation requested. Shutting down socket.");
        }
        catch (Exception e)
        {
            // A timeout arrives here as the TimeoutException of WaitAsync and is logged as a
            // generic error.
            string kind = e is SocketException ? "Socket error" : e is InvalidOperationException ? "Error" : "Generic error";
            Log.Exception(new IOException($"{kind} during NTP request", e));
        }
    }

    async Task<IPAddress?> FindServer(CancellationToken ct)
    {
        try
        {
            // Only IPv4 addresses are wanted, since Ask opens an IPv4 socket. An empty list throws
            // at the index and, like a cancelled lookup, ends as null, so no request is sent.
            return (await Dns.GetHostAddressesAsync(server, AddressFamily.InterNetwork, ct).WithCancellation(ct))[0];
        }
        catch (Exception e)
        {
            Log.Exception(new IOException($"Error resolving NTP server ({server})", e));
            return null;
        }
    }

    async Task<long> Ask(IPAddress address, TimeSpan timeout, CancellationToken ct)
    {
        using var socket = new UdpClient(AddressFamily.InterNetwork);
        socket.Connect(address, port);
        byte[] request = new byte[MessageLength];
        request[0] = 0x1B; // version 3, from a client
        // Sending and receiving each get the whole timeout, and the lookup before them isn't
        // counted.
        if (await socket.SendAsync(request, ct).AsTask().WaitAsync(timeout, ct) < MessageLength)
            throw new InvalidOperationException("Failed to send the NTP request.");

        long sentAt = TimeUtility.UnixMilliseconds;
        var answer = await socket.ReceiveAsync(ct).AsTask().WaitAsync(timeout, ct);
        // Half the round trip stands for the way back: if the answer takes 80 ms, 40 ms are added
        // to the server's time.
        long travelMs = (TimeUtility.UnixMilliseconds - sentAt) / 2;
        return ReadTime(answer.Buffer) + travelMs;
    }

    static long ReadTime(ReadOnlySpan<byte> answer)
    {
        if (answer.Length < MessageLength) throw new InvalidOperationException("Failed to receive the NTP response.");
        int leap = answer[0] >> 6;
        int version = answer[0] >> 3 & 7;
        int mode = answer[0] & 7;
        // A first byte of 0x24, for example, gives leap 0, version 4 and mode 4, a server's
        // answer, and passes. Leap 3 means that the server's own clock isn't synchronized.
        if (leap == 3 || version is not (3 or 4) || mode != 4)
            throw new InvalidDataException("Invalid or unsynchronized NTP response");
        long seconds = BinaryPrimitives.ReadUInt32BigEndian(answer[40..]);
        long fraction = BinaryPrimitives.ReadUInt32BigEndian(answer[44..]);
        // The fraction counts in units of 2^-32 seconds, so 0x80000000 becomes 500 ms. It is held
        // in a long because the product with 1000 exceeds 32 bits.
        return seconds * 1000 + (fraction * 1000 >> 32) - UnixEpochMs;
    }
}
