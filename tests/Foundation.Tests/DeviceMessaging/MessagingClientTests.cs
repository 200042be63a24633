/*
 * Plays the tool's side of a conversation with MessagingClient over UDP on the loopback address.
 * The client says Hello when it is created; Receive waits for a datagram while running the
 * main-thread service and notes the sender in m_device, which Send needs as its target. A test
 * must therefore receive once before it sends. Time comes from a manual clock, so limits on
 * answers don't depend on the machine's speed.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Text.Json;
using Engine.Loop;
using Foundation.DeviceMessaging;

namespace Foundation.Tests.DeviceMessaging;

/// <summary>The tool is a socket of this process.</summary>
public sealed class MessagingClientTests : StorageTest
{
    /// <summary>
    /// Port 0 lets the system pick a free port, which the constructor then passes to the client.
    /// </summary>
    readonly UdpClient m_tool = new(new IPEndPoint(IPAddress.Loopback, 0));
    readonly ManualTimeProvider m_clock = new(DateTimeOffset.UnixEpoch);
    readonly MainThreadHelperService m_mainThread = new();
    readonly MessagingClient m_client;
    IPEndPoint? m_device;

    public MessagingClientTests()
    {
        Time.Provider = m_clock;
        m_client = new MessagingClient(IPAddress.Loopback, ((IPEndPoint)m_tool.Client.LocalEndPoint!).Port, devicePort: 0);
    }

    public override void Dispose()
    {
        m_client.Dispose();
        m_tool.Dispose();
        base.Dispose();
    }

    [Fact]
    public void The_device_introduces_itself_answers_and_says_goodbye()
    {
        var hello = Receive();
        Assert.Equal("Hello", hello.Type);
        Assert.Equal("Desktop", JsonDocument.Parse(hello.Payload).RootElement.GetProperty("DeviceType").GetString());

        // The second of two in the same second gets no answer.
        Send("""{"Type":"Discovery","Payload":""}""");
        // Silence can't be waited for, so a message that does get an answer follows: if its
        // response is the next datagram, the Discovery before it went unanswered. The Hello at the
        // start was the first of the two.
        Send("""{"Type":"TestType","Payload":""}""");
        Assert.Equal(new Message("TestTypeResponse", "TestPayloadResponse"), Receive());
        m_clock.Advance(TimeSpan.FromSeconds(1));
        Send("""{"Type":"Discovery","Payload":""}""");
        Assert.Equal("Hello", Receive().Type);
        // Disposed here to provoke the Goodbye and again when the test is torn down, so Dispose
        // must bear a second call.
        m_client.Dispose();
        Assert.Equal("Goodbye", Receive().Type);
    }

    [Fact]
    public void What_is_no_message_is_reported_and_the_next_one_is_heard()
    {
        var heard = new List<string>();
        MessagingClient.On("Vibrate", m => heard.Add("first " + m.Payload));
        MessagingClient.On("Vibrate", m => heard.Add("second " + m.Payload));
        Receive();
        m_tool.Send("not packed"u8, m_device);
        Send("{broken");
        Send("""{"Type":null}""");
        // Ten million spaces pack into one small datagram, so the limit has to apply to the
        // unpacked size.
        Send(new string(' ', 10_000_000) + "{}");
        Send("""{"Type":"Vibrate","Payload":"1"}""");
        // Handlers run from the main-thread service's update. The valid message was sent last, so
        // once it is heard the four bad ones have been dealt with.
        Patience.Until(() => heard.Count > 0, m_mainThread.OnUpdate);

        Assert.Equal(["first 1", "second 1"], heard);
        var problems = TakeProblems();
        Assert.Equal(4, problems.Length);
        Assert.Contains("unpacks to more than", problems[3]);
    }

    void Send(string json) => m_tool.Send(CompressionUtility.Compress(Encoding.UTF8.GetBytes(json)), m_device);

    Message Receive()
    {
        Patience.Until(() => m_tool.Available > 0, m_mainThread.OnUpdate);
        // The device sends plain JSON, whereas Send compresses what goes the other way.
        return JsonSerializer.Deserialize<Message>(m_tool.Receive(ref m_device))!;
    }
}
