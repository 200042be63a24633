using System.Net;
using System.Net.Sockets;

namespace Foundation.DeviceMessaging;

/// <summary>Talks to a developer's tool while admin mode is on and the tool's address set, if that is allowed at all.</summary>
public sealed class MessagingClientService : Service<MessagingClientService>
{
    public const string AdminModeKey = "AdminModeEnabled";

    /// <summary>An IP address, such as "192.168.0.12".</summary>
    public const string ToolAddressKey = "DeviceMessagingToolAddress";

    MessagingClient? m_client;

    /// <summary>Set by a program that was started for developers. A player's game opens no port, whatever its settings say.</summary>
    public static bool IsAllowed { get; set; }

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        if (!IsAllowed) return;
        Config.AddListener<bool>(AdminModeKey, (_, _) => Connect());
        Config.AddListener<string>(ToolAddressKey, (_, _) => Connect());
    }

    public override void OnFocus(bool hasFocus)
    {
        base.OnFocus(hasFocus);
        if (hasFocus) m_client?.SayHello();
        else m_client?.SayGoodbye();
    }

    public override void OnQuit()
    {
        base.OnQuit();
        Disconnect();
    }

    void Connect()
    {
        Disconnect();
        if (!Config.Get<bool>(AdminModeKey) || !IPAddress.TryParse(Config.Get<string>(ToolAddressKey), out var tool)) return;
        try { m_client = new MessagingClient(tool); }
        catch (SocketException e) { Log.Warning($"[MessagingClientService] No connection to the tool at {tool}: {e.Message}"); }
    }

    void Disconnect()
    {
        m_client?.Dispose();
        m_client = null;
    }
}
