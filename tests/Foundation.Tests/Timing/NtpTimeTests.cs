using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Foundation.Timing;

namespace Foundation.Tests.Timing;

public sealed class NtpTimeTests : RuntimeTest
{
    readonly UdpClient m_server = new(new IPEndPoint(IPAddress.Loopback, 0));

    int Port => ((IPEndPoint)m_server.Client.LocalEndPoint!).Port;

    [Fact]
    public void The_servers_time_counts_even_after_a_restart()
    {
        var time = new NtpTime(new NtpClient("127.0.0.1", Port));
        long device = Clock.GetUtcNow().ToUnixTimeMilliseconds();
        Assert.Equal(device, time.GetUtcUnixMs());

        Answer(0x24, device + 60_500);
        time.TrySynchronizeUntilSuccess().Forget();
        RunUntil(() => time.IsSynchronized);
        RunFrames(2);
        Assert.Equal(device + 60_500, time.GetUtcUnixMs());

        GlobalSave.SaveToDisk();
        Restart();
        Assert.Equal(device + 60_500, new NtpTime().GetUtcUnixMs());
    }

    [Theory]
    [InlineData(0xE4)] // its own clock isn't set
    [InlineData(0x23)] // a client, not a server
    public void An_answer_without_a_time_changes_nothing(byte kind)
    {
        var client = new NtpClient("127.0.0.1", Port);
        Answer(kind, 0);
        bool isOver = false;
        client.SynchronizeAsync(5000).ContinueWith(() => isOver = true);
        RunUntil(() => isOver);
        Assert.False(client.IsSynchronized);
        Assert.Equal(
            "Time server 127.0.0.1 gave no time. <- Invalid or unsynchronized NTP response", Assert.Single(TakeProblems()));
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
