using Engine.Device;
using Engine.Loop;

namespace Foundation;

/// <summary>Information about this build and this install.</summary>
public static class ApplicationUtility
{
    /// <summary>The installer of packages that came from no store.</summary>
    const string SideLoader = "com.google.android.packageinstaller";

    public static bool IsEditor => false;

    /// <summary>Saved files and the server know two platforms; the desktop is this one.</summary>
    public static bool IsAndroid => !IsIOS;

    /// <summary>Set first of all by an iOS build.</summary>
    public static bool IsIOS { get; set; }

    public static bool IsIPadPro => false;

    public static string PersistentDataPath => App.DataFolder;

    public static string InstallerName => Platform.Facts.InstallerName;

    /// <summary>The game didn't come from a store: it logs more, and its server records are marked.</summary>
    public static bool IsSandbox => string.IsNullOrWhiteSpace(InstallerName) || InstallerName == SideLoader;

    public static bool IsQuitting { get; set; }

    public static int TargetFrameRate
    {
        set => Time.TargetFrameRate = value;
    }
}
