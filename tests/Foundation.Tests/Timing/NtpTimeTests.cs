using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Foundation.Asynchronous;
using Foundation.Timing;

namespace Foundation.Tests.Timing;

public sealed class NtpTimeTests : RuntimeTest
{
    readonly UdpClient m_server = new(new IPEndPoint(IPAddress.Loopback, 0));

    int Port => ((IPEndPoint)m_server.Client.LocalEndPoint!).Port;

    [Fact]
    public void What_the_device_was_off_counts_even_after_a_restart()
    {
        long device = Clock.GetUtcNow().ToUnixTimeMilliseconds();
        Assert.Equal(device, new NtpTime().GetUtcUnixMs());
        Config.Set("Ntp_LastNetworkTime", 1_700_000_060_000);
        Config.Set("Ntp_LastNetworkFetchTime", 1_700_000_000_000);
        GlobalSave.SaveToDisk();
        Restart();
        var time = new NtpTime();
        Assert.Equal(device + 60_000, time.GetUtcUnixMs());

        time.TrySynchronizeUntilSuccess(1000).Forget();
        Assert.True(time.IsSynchronized);
        Assert.Equal(device, time.GetUtcUnixMs());
    }

    [Fact]
    public void A_server_tells_the_time()
    {
        long serverTime = Clock.GetUtcNow().ToUnixTimeMilliseconds() + 60_500;
        Answer(0x24, serverTime);
        Assert.Equal((true, serverTime), Ask());
    }

    [Theory]
    [InlineData(0xE4)] // its own clock isn't set
    [InlineData(0x23)] // a client, not a server
    [InlineData(0x14)] // too old
    public void An_answer_without_a_time_changes_nothing(byte kind)
    {
        Answer(kind, 0);
        Assert.Equal((false, -1), Ask());
        Assert.Equal("Generic error during NTP request <- Invalid or unsynchronized NTP response", Assert.Single(TakeProblems()));
    }

    (bool IsSynchronized, long Time) Ask()
    {
        var client = new NtpClient("127.0.0.1", Port);
        var answer = client.SynchronizeCoroutine((int)Patience.Limit.TotalMilliseconds);
        RunUntil(() => answer.IsCompleted);
        return (client.IsSynchronized, client.LastNetworkTime);
    }

    public override void Dispose()
    {
        m_server.Dispose();
        base.Dispose();
    }

    async void Answer(byte kind, long unixMs)
    {
        var request = await m_server.ReceiveAsync().ConfigureAwait(false);
        byte[] answer = new byte[48];
        answer[0] = kind;
        long sinceServersEpoch = unixMs + 2_208_988_800_000;
        BinaryPrimitives.WriteUInt32BigEndian(answer.AsSpan(40), (uint)(sinceServersEpoch / 1000));
        BinaryPrimitives.WriteUInt32BigEndian(answer.AsSpan(44), (uint)((sinceServersEpoch % 1000 << 32) / 1000 + 1));
        await m_server.SendAsync(answer, request.RemoteEndPoint).ConfigureAwait(false);
    }
}
