using Desktop.Start;
using Engine.Loop;

namespace Levels;

/// <summary>The parsed command line.</summary>
/// <param name="Processes">How many levels are worked on at once.</param>
/// <param name="IsWorker">This process was started by another, which sends it the levels.</param>
sealed record Job(string Command, int From, int To, int Processes, bool IsWorker)
{
    public const string Check = "check", Try = "try", Balance = "balance", Sheet = "sheet", Boosters = "boosters";

    public static string Root => Path.GetFullPath(Path.Combine(Folders.FindContent(), ".."));

    public static Job Parse(string[] args)
    {
        string[] commands = [Check, Try, Balance, Sheet, Boosters];
        var words = new Words(string.Join(' ', args), [.. commands, "--jobs", "--worker"]);
        string command = commands.FirstOrDefault(words.Has, Check);
        return new Job(command, (int)words.Number(command, 1), (int)words.Number(command, words.Number(command, short.MaxValue), 1),
            (int)words.Number("--jobs", Environment.ProcessorCount), words.Has("--worker"));
    }

    /// <summary>The letters of their pictures are content.</summary>
    public static List<LevelSketch> ReadSketches()
    {
        App.ContentFolder = Folders.FindContent();
        return SketchReader.ReadAll(Path.Combine(Root, "tools", "Levels", "sketches"));
    }
}
