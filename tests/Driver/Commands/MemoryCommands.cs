using System.Runtime;
using Engine.Assets;
using Engine.Drawing;

namespace Driver;

/// <summary>Finds what the game keeps for ever, and what it allocates while nothing happens.</summary>
static class MemoryCommands
{
    static Memory? s_noted;

    [Command("memory note", "remembers how much is in use, until the program ends")]
    static void Note(Session session) => s_noted = Measure(session);

    [Command("memory KIND within FACTOR", "of the noted amount; the kinds are heap and process")]
    static void Compare(Session session, string kind, float factor)
    {
        var (noted, now) = (s_noted ?? throw new ScriptException("\"memory note\" has to come first."), Measure(session));
        var (before, after) = kind switch
        {
            "heap" => (noted.Heap, now.Heap),
            "process" => (noted.Process, now.Process),
            _ => throw new ScriptException($"\"{kind}\" is neither heap nor process."),
        };
        Console.WriteLine($"{kind}: from {before} MB to {after} MB");
        if (after > before * factor) throw session.Failure($"it has grown from {before} MB to {after} MB");
    }

    [Command("quiet SECONDS", "fails if more than a few of these frames allocate; a countdown's new text may")]
    static void Quiet(Session session, float seconds)
    {
        int frames = Session.FramesIn(seconds), allocating = 0;
        long bytes = 0;
        for (int i = 0; i < frames; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            session.RunGameFrame();
            long allocated = GC.GetAllocatedBytesForCurrentThread() - before;
            session.BackgroundWork.Finish();
            (bytes, allocating) = (bytes + allocated, allocating + Math.Sign(allocated));
        }

        Console.WriteLine($"{allocating} of {frames} frames allocated, {bytes} bytes in all");
        if (allocating > frames / 10) throw session.Failure($"{allocating} of {frames} frames allocated");
    }

    [Topic("memory", "heap, process and pictures, in MB, after a full collection; pictureNames", OnRequest = true)]
    static Memory Measure(Session session)
    {
        session.RunFrames(2);
        GCSettings.LargeObjectHeapCompactionMode = GCLargeObjectHeapCompactionMode.CompactOnce;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        var pictures = Assets.Loaded<Texture>().Where(texture => texture.IsLoaded).OrderByDescending(texture => texture.Bytes);
        return new Memory(
            GC.GetTotalMemory(forceFullCollection: true) >> 20, Environment.WorkingSet >> 20, TextureBudget.LoadedBytes >> 20,
            [.. pictures.Select(texture => texture.Name)]);
    }

    sealed record Memory(long Heap, long Process, long Pictures, string[] PictureNames);
}
