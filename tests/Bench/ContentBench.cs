using System.Diagnostics;
using System.Reflection;
using System.Runtime.CompilerServices;
using Engine.Audio;
using Engine.Content;
using Engine.Drawing;
using Engine.UI;

namespace Bench;

/// <summary>How long it takes to read everything under content/, the first time in a process.</summary>
static class ContentBench
{
    public static void Run()
    {
        // An assembly registers its content classes when its code first runs.
        foreach (string name in new[] { "Foundation", "Online", "World", "Game", "Events", "Desktop" })
            RuntimeHelpers.RunModuleConstructor(Assembly.Load(name).ManifestModule.ModuleHandle);
        var watch = Stopwatch.StartNew();
        DrawingModule.Connect();
        ContentModule.Connect();
        Canvases.Connect();
        AudioMixer.Connect(openDevice: false);
        int files = ContentCheck.ReadEverything();
        Console.WriteLine($"content: {watch.Elapsed.TotalMilliseconds:0}");
        Console.WriteLine($"files: {files}");
    }
}
