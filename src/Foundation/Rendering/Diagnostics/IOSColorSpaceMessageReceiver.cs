using Foundation.DeviceMessaging;

namespace Foundation.Rendering;

/// <summary>
/// Receives a colour profile from the developer's tool and saves it for the next start. It doesn't affect rendering; only its
/// length is logged.
/// </summary>
public static class IOSColorSpaceMessageReceiver
{
    const string Key = "ios_color_space";

    static bool s_registered;

    /// <summary>Called once at the program's start.</summary>
    public static void Initialize()
    {
        if (!ApplicationUtility.IsIOS) return;
        Config.AddListener<bool>(MessagingClientService.AdminModeKey, OnAdminModeEnabledChanged);
        if (Config.Get(Key, "") is { Length: > 0 } profile) SetColorSpaceFromBase64(profile);
    }

    static void OnAdminModeEnabledChanged(bool before, bool isOn)
    {
        if (!isOn || s_registered) return;
        s_registered = true;
        MessagingClient.On(Key, static message =>
        {
            Log.Message($"Received ios color space message with payload length {message.Payload.Length}");
            Config.Set(Key, message.Payload);
            SetColorSpaceFromBase64(message.Payload);
        });
    }

    static void SetColorSpaceFromBase64(string profile)
    {
        try
        {
            Log.Message($"iOS color space byte length {Convert.FromBase64String(profile).Length}");
        }
        catch (FormatException e)
        {
            Log.Exception(e);
        }
    }
}
