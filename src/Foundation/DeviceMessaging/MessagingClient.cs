using System.Net;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Text.Json;
using Engine.Device;
using Engine.Loop;
using Engine.Objects;

namespace Foundation.DeviceMessaging;

/// <summary>
/// Exchanges messages with a developer's tool, such as one for trying out haptics. It talks to one address only and ignores
/// messages from any other. Messages are handled on the main thread.
/// </summary>
public sealed class MessagingClient : IDisposable
{
    public const int DevicePort = 18681;
    public const int ToolPort = 18680;

    /// <summary>Unpacked. No message of the tool comes near it.</summary>
    internal const int MaxMessageBytes = 256 * 1024;

    /// <summary>Seconds between two hello messages.</summary>
    const double HelloInterval = 1;

    static readonly Dictionary<string, Action<Message>> s_callbacks = new(16);

    readonly IPEndPoint m_tool;
    readonly UdpClient m_socket;
    double m_lastHello = double.NegativeInfinity;

    /// <exception cref="SocketException">Another program uses the port.</exception>
    public MessagingClient(IPAddress tool, int toolPort = ToolPort, int devicePort = DevicePort)
    {
        m_tool = new IPEndPoint(tool, toolPort);
        m_socket = new UdpClient(devicePort, tool.AddressFamily);
        Task.Run(ReceiveAsync);
        SayHello();
    }

    /// <summary>Subscribers are called in order, whether or not there is a connection yet.</summary>
    public static void On(string messageType, Action<Message> callback) =>
        s_callbacks[messageType] = s_callbacks.GetValueOrDefault(messageType) + callback;

    /// <summary>At most once a second.</summary>
    public void SayHello()
    {
        if (Time.SinceStart - m_lastHello < HelloInterval) return;
        m_lastHello = Time.SinceStart;
        Send(new Message("Hello", new DeviceInfo().ToJson()));
    }

    public void SayGoodbye() => Send(new Message("Goodbye"));

    public void Send(Message message)
    {
        try { m_socket.Send(JsonSerializer.SerializeToUtf8Bytes(message), m_tool); }
        catch (SocketException e) { Log.Warning("MessagingClient: " + e.Message); }
        catch (ObjectDisposedException) { } // an answer to what came in before the end
    }

    public void Dispose()
    {
        SayGoodbye();
        m_socket.Dispose();
    }

    /// <summary>Calls the subscribers of this kind of message.</summary>
    internal static void Deliver(Message message) =>
        Listeners.Notify(s_callbacks.GetValueOrDefault(message.Type), message);

    async Task ReceiveAsync()
    {
        while (true)
        {
            try
            {
                var datagram = await m_socket.ReceiveAsync();
                if (!datagram.RemoteEndPoint.Address.Equals(m_tool.Address)) continue;
                var message = Read(datagram.Buffer);
                ThreadUtility.RunOnMainThread(() => Dispatch(message));
            }
            catch (Exception e)
                when (e is ObjectDisposedException or SocketException { SocketErrorCode: SocketError.OperationAborted })
            {
                return;
            }
            catch (Exception e) when (e is InvalidDataException or JsonException or SocketException)
            {
                Log.Error("MessagingClient: " + e.Message);
            }
        }
    }

    static Message Read(byte[] packed)
    {
        var message = JsonSerializer.Deserialize<Message>(CompressionUtility.Decompress(packed, MaxMessageBytes));
        return message is { Type: not null, Payload: not null }
            ? message
            : throw new InvalidDataException("a message has no type or no payload.");
    }

    void Dispatch(Message message)
    {
        if (message.Type == "Welcome") Log.Message($"Server registered: {m_tool.Address}");
        if (message.Type == "Discovery") SayHello();
        Deliver(message);
        if (message.Type == "TestType") Send(new Message("TestTypeResponse", "TestPayloadResponse"));
    }
}

/// <summary>How the device introduces itself to the tool, which shows these names.</summary>
public sealed record DeviceInfo
{
    public string DeviceName { get; } = Platform.Facts.Name;

    public string DeviceModel { get; } = Platform.Facts.Model;

    public string OperatingSystem { get; } = Platform.Facts.OperatingSystem;

    public string DeviceType { get; } = "Desktop";

    public int ProcessorCount { get; } = Platform.Facts.ProcessorCount;

    public int SystemMemorySize { get; } = Platform.Facts.MemoryMegabytes;

    public string GraphicsDevice { get; } = Platform.Facts.GraphicsDevice;

    public string AppVersion { get; } = App.Version;

    public string EngineVersion { get; } = RuntimeInformation.FrameworkDescription;

    public string BundleIdentifier { get; } = App.Identifier;

    /// <summary>-1 if the build doesn't say.</summary>
    public int BuildNumber { get; } = int.TryParse(BuildParameters.Instance.BuildNumber, out int number) ? number : -1;

    public string BranchName { get; } = BuildParameters.Instance.BranchName;

    public string ToJson() => JsonSerializer.Serialize(this);
}
