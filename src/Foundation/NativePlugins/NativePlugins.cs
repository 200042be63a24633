using Engine.Loop;
using Foundation.Haptics;

namespace Foundation;

/// <summary>
/// The game's own plugins for phones. A machine without one has a stand-in here; the program puts its own in place
/// at its start.
/// </summary>
public static class NativePlugins
{
    static NativePlugins()
    {
        Reset();
        FreshStart.Add(Reset);
    }

    public static IAnalyticsPlugin Analytics { get; set; } = null!;

    /// <summary>None where the game has to upload its events itself.</summary>
    public static IEventUploader? Uploader { get; set; }

    /// <summary>Null without a mobile network.</summary>
    public static ICarrierPlugin? Carrier { get; set; }

    /// <summary>None where the game's own text fields are all there is.</summary>
    public static IKeyboardPlugin? Keyboard { get; set; }

    /// <summary>None where the system has no keychain.</summary>
    public static IKeychain? Keychain { get; set; }

    /// <summary>None on machines that plug into the wall, or look after their battery themselves.</summary>
    public static IPowerPlugin? Power { get; set; }

    /// <summary>Null on a desktop.</summary>
    public static IPurchasePlugin? Purchases { get; set; }

    public static IHapticsPlugin Haptics { get; set; } = null!;

    static void Reset()
    {
        Analytics = new MemoryAnalyticsPlugin();
        Haptics = new MotorHaptics();
        (Uploader, Carrier, Keyboard, Keychain, Power, Purchases) = (null, null, null, null, null, null);
    }
}
