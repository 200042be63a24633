using System.Diagnostics;
using System.Runtime;
using Engine.Audio;
using Engine.Content;
using Engine.Drawing;
using Engine.Loop;

namespace Driver;

/// <summary>The work done between the start and the first frame. Only the milliseconds depend on the machine's load.</summary>
static class FirstPicture
{
    static object? s_facts;

    /// <summary>To be called just before the start.</summary>
    public static void Watch(Session session)
    {
        long start = Stopwatch.GetTimestamp(), bytes = GC.GetAllocatedBytesForCurrentThread();
        long methods = JitInfo.GetCompiledMethodCount(currentThread: true);
        session.Started += () => FrameLoop.Add(FrameStep.Drawing, GameWindow.PresentOrder + 1, Note);

        void Note() => s_facts ??= new
        {
            Milliseconds = (int)Stopwatch.GetElapsedTime(start).TotalMilliseconds,
            Time.Frame,
            Methods = JitInfo.GetCompiledMethodCount(currentThread: true) - methods,
            Allocated = (GC.GetAllocatedBytesForCurrentThread() - bytes) >> 20,
            Files = AuthoredFiles.Loaded<object>().Count(),
            Pictures = TextureBudget.LoadedBytes >> 20,
            Sounds = Assets.Loaded<AudioClip>().Count(),
            GraphicsObjects.Count().Shaders,
            Libraries = AppDomain.CurrentDomain.GetAssemblies().Select(assembly => assembly.GetName().Name!)
                .Where(name => !name.StartsWith("System.")).Order().ToList(),
        };
    }

    [Topic("firstPicture", "with \"window\": frame, methods, files, sounds, shaders, libraries; allocated and pictures in MB",
        OnRequest = true)]
    static object Facts() => s_facts ?? throw new ScriptException("no picture has been drawn in a \"window\".");
}
