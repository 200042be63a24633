using System.Diagnostics;
using Engine.Audio;
using Engine.Content;
using Engine.Drawing;

namespace Driver;

/// <summary>Finds what the game keeps for ever, and what it allocates while nothing happens.</summary>
static class MemoryCommands
{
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

    [Topic("heap", "MB of objects that are alive after a full collection", OnRequest = true)]
    static long Heap(Session session)
    {
        session.RunFrames(2);
        return GC.GetTotalMemory(forceFullCollection: true) >> 20;
    }

    [Topic("memory", "process and its peak as the system sees them, managed, sounds in it, pictures, all in MB; pictureNames", OnRequest = true)]
    static object Memory()
    {
        using var process = Process.GetCurrentProcess();
        var pictures = Assets.Loaded<Texture>().Where(texture => texture.IsLoaded).OrderByDescending(texture => texture.Bytes);
        return new
        {
            Process = process.WorkingSet64 >> 20,
            Peak = process.PeakWorkingSet64 >> 20,
            Managed = GC.GetGCMemoryInfo().TotalCommittedBytes >> 20,
            Sounds = Assets.Loaded<AudioClip>().Sum(static clip => (long)clip.Length * clip.Channels * sizeof(short)) >> 20,
            Pictures = TextureBudget.LoadedBytes >> 20,
            PictureNames = pictures.Select(texture => texture.Name),
        };
    }
}
