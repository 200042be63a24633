using Engine.Objects;

namespace Desktop.Start;

/// <summary>The collector's heap, in which the game's objects and decoded sounds lie.</summary>
static class ManagedHeap
{
    /// <summary>Less garbage than this, in bytes, isn't worth a collection.</summary>
    const long Slack = 12 << 20;

    /// <summary>
    /// Left alone, the collector lets the heap double before it looks at old objects, such as those of past levels. So a
    /// change of scene starts a full collection; it runs in the background and holds up no frame.
    /// </summary>
    public static void CollectBetweenScenes() => Scenes.Loaded += static (_, _) =>
    {
        var (full, latest) = (LatestFullCollection(), GC.GetGCMemoryInfo());
        if (UsedAfter(latest) > UsedAfter(full) + Slack) GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    };

    static GCMemoryInfo LatestFullCollection()
    {
        var (background, blocking) = (GC.GetGCMemoryInfo(GCKind.Background), GC.GetGCMemoryInfo(GCKind.FullBlocking));
        return background.Index > blocking.Index ? background : blocking;
    }

    static long UsedAfter(GCMemoryInfo collection) => collection.HeapSizeBytes - collection.FragmentedBytes;
}
