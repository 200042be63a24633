using Engine.Device;
using Foundation.DeviceMessaging;

namespace Core.Options;

/// <summary>The developers' mode, in which the options panel can be opened. Every launch begins without it.</summary>
public static class AdminMode
{
    static bool s_isEnabled;

    /// <summary>Set by the program's start: the mode is on from the beginning, with the panel closed.</summary>
    public static bool IsAutoEnabled { get; set; }

    public static bool IsEnabled
    {
        get => s_isEnabled;
        set
        {
            bool isChange = value != s_isEnabled;
            Preferences.SetInt(MessagingClientService.AdminModeKey, value ? 1 : 0);
            Preferences.Save();
            Publish(value);
            if (isChange) ShowPanel(value);
        }
    }

    public static void TogglePanel()
    {
        if (IsEnabled) ShowPanel(!DebugConsole.IsVisible);
        else IsEnabled = true;
    }

    /// <summary>Ignores the state that an earlier run left behind.</summary>
    public static void RestoreFromPrefs() => Publish(IsAutoEnabled);

    static void Publish(bool isEnabled)
    {
        s_isEnabled = isEnabled;
        Config.Set(MessagingClientService.AdminModeKey, isEnabled);
    }

    static void ShowPanel(bool show)
    {
        if (show) DebugConsole.Show(AdminModeManager.Instance.Pin);
        else DebugConsole.Hide();
    }
}
