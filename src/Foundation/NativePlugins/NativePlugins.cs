namespace Foundation;

/// <summary>
/// The game's own plugins for phones. A machine without one has a stand-in here; the program puts its own in place
/// at its start.
/// </summary>
public static class NativePlugins
{
    public static IAnalyticsPlugin Analytics { get; set; } = new MemoryAnalyticsPlugin();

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

    /// <summary>None on machines that can't be felt.</summary>
    public static IHapticsPlugin? Haptics { get; set; }
}

public interface ICarrierPlugin
{
    Carrier GetCarrier();
}

/// <summary>
/// A phone's secure storage for small secrets, which outlives the app. Both calls answer with the system's own status; 0 is
/// success.
/// </summary>
public interface IKeychain
{
    string? Get(string service, string account, out int status);

    int Set(string service, string account, string value, KeychainAccessibility accessibility, bool synchronizable);
}

/// <summary>Knows whether the player asked the phone to save its battery.</summary>
public interface IPowerPlugin
{
    bool IsPowerSaveMode { get; }
}

/// <summary>A phone's native purchase interface. It reports nothing back.</summary>
public interface IPurchasePlugin
{
    void Initialize();

    void PurchaseConsumable();

    void PurchaseNonConsumable();

    void PurchaseSubscription();
}
