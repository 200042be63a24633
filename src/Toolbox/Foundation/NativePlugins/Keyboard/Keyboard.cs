using Foundation.PlayerLoopCustomization;

namespace Foundation;

/// <summary>
/// The phone's own keyboard. A machine without one types into the game's text fields, and there is nothing to hide.
/// </summary>
public static class Keyboard
{
    const int HideDelayFrames = 3;

    static int s_hideRequests;

    public static KeyboardClient? Client { get; private set; }

    public static void Initialize()
    {
        if (Client != null || NativePlugins.Keyboard is not { } plugin) return;
        Client = new KeyboardClient(plugin);
        plugin.Initialize(Client);
        DI.Resolve<IUpdateSubscriptionManager>().Subscribe(Client);
    }

    public static void Hide()
    {
        Initialize();
        s_hideRequests++;
        Client?.Hide();
    }

    /// <summary>
    /// For a field that loses the focus: the next one may take the keyboard over, and hiding it twice flickers.
    /// </summary>
    public static async Promise HideDelayedAsync()
    {
        int requests = s_hideRequests;
        await Promise.WaitFrames(HideDelayFrames);
        if (requests == s_hideRequests) Hide();
    }
}
