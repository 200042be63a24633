using System.Runtime;
using Engine.Content;
using Engine.Device;

namespace Foundation;

/// <summary>
/// How much memory the device has, and what can be done when it runs short. Machines with plenty are left alone:
/// there a pause for collecting would cost more than it gives.
/// </summary>
public static class GCUtility
{
    const int MedMegabytes = 2151;
    const int HighMegabytes = 3175;

    static bool s_unloadRequested;

    public static bool IsLowMemoryDevice => Platform.Facts.MemoryMegabytes < MedMegabytes;

    /// <summary>Low-memory devices included.</summary>
    public static bool IsMedMemoryDevice => !IsHighMemoryDevice;

    public static bool IsHighMemoryDevice => Platform.Facts.MemoryMegabytes >= HighMegabytes;

    /// <summary>The share of their usual size that pools should have.</summary>
    public static float DeviceMemoryMultiplier => IsHighMemoryDevice ? 1 : IsLowMemoryDevice ? 0.2f : 0.5f;

    /// <summary>Collects and compacts everything before it returns.</summary>
    public static void CollectHard(bool force)
    {
        if (!force && IsHighMemoryDevice) return;
        GCSettings.LargeObjectHeapCompactionMode = GCLargeObjectHeapCompactionMode.CompactOnce;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: true, compacting: true);
    }

    /// <summary>A short collection, of young objects only.</summary>
    public static void CollectIncremental() => GC.Collect(0, GCCollectionMode.Optimized, blocking: false);

    /// <summary>For the next moment in which a pause doesn't show: see <see cref="ProcessUnloadRequestAsync"/>.</summary>
    public static void RequestUnloadUnusedAssets() => s_unloadRequested = true;

    public static Promise ProcessUnloadRequestAsync()
    {
        if (s_unloadRequested) UnloadUnusedAssets(forced: false);
        s_unloadRequested = false;
        return Promise.Resolved();
    }

    /// <summary>Unloads catalogue assets that have no handle left.</summary>
    public static void UnloadUnusedAssets(bool forced)
    {
        if (!forced && IsHighMemoryDevice) return;
        s_unloadRequested = false;
        Catalogue.ReleaseUnused();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Optimized, blocking: false);
    }
}
