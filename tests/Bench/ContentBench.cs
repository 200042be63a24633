using System.Diagnostics;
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
