using System.Diagnostics;
using Engine.Content;
using Engine.Drawing;

namespace Bench;

/// <summary>How long it takes to read everything under content/, the first time in a process.</summary>
static class ContentBench
{
    public static void Run()
    {
        var watch = Stopwatch.StartNew();
        DrawingModule.Connect();
        ContentModule.Connect();
        int files = ContentCheck.ReadEverything();
        Console.WriteLine($"content: {watch.Elapsed.TotalMilliseconds:0}");
        Console.WriteLine($"files: {files}");
    }
}
