using Core.UI;
using Engine.Objects;

namespace Desktop.Start;

/// <summary>The collector's heap, in which the game's objects and decoded sounds lie.</summary>
static class ManagedHeap
{
    /// <summary>Less garbage than this, in bytes, isn't worth a collection.</summary>
    const long Slack = 12 << 20;

    /// <summary>Compacting pays once the heap has grown by this much.</summary>
    const long Growth = 16 << 20;

    /// <summary>
    /// Left alone, the collector lets the heap double before it looks at old objects, such as those of past levels, and keeps the
    /// holes that they leave. So a change of scene starts a full collection. Behind a loading picture it also closes the holes, which
    /// takes a tenth of a second; elsewhere it runs in the background and holds up no frame.
    /// </summary>
    public static void CollectBetweenScenes()
    {
        Scenes.Loaded += static (_, _) => Collect();
        Scenes.Unloaded += static _ => Collect();
    }

    static void Collect()
    {
        var latest = GC.GetGCMemoryInfo();
        if (LoadingScreen.CoversAll)
        {
            if (latest.TotalCommittedBytes > GC.GetGCMemoryInfo(GCKind.FullBlocking).TotalCommittedBytes + Growth)
                GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        }
        else if (UsedAfter(latest) > UsedAfter(LatestFullCollection()) + Slack)
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    }

    static GCMemoryInfo LatestFullCollection()
    {
        var (background, blocking) = (GC.GetGCMemoryInfo(GCKind.Background), GC.GetGCMemoryInfo(GCKind.FullBlocking));
        return background.Index > blocking.Index ? background : blocking;
    }

    static long UsedAfter(GCMemoryInfo collection) => collection.HeapSizeBytes - collection.FragmentedBytes;
}
