using System.Text.Json;

namespace Driver;

/// <summary>
/// The script's state that persists from one life of the program to the next, in a file beside the data folder.
/// </summary>
sealed class Progress
{
    /// <summary>Starts on a Monday morning, so that whatever depends on the date is the same in every run.</summary>
    public DateTimeOffset Now { get; set; } = new(2026, 1, 5, 10, 0, 0, TimeSpan.Zero);

    /// <summary>By how much the machine's clock is wrong.</summary>
    public TimeSpan ClockError { get; set; }

    public string Size { get; set; } = "1080x1920";

    public Look Look { get; init; }

    /// <summary>Problems that contain one of these texts don't count.</summary>
    public List<string> Allowed { get; init; } = [];

    /// <summary>Any other state that a command keeps across a restart.</summary>
    public Dictionary<string, string> Notes { get; init; } = [];

    public bool HasProblems { get; set; }

    /// <summary>Distinguishes a life that ended with "kill" from one that crashed.</summary>
    public int LivesPlayed { get; set; }

    public static Progress Read(string folder) =>
        File.Exists(FileIn(folder)) ? JsonSerializer.Deserialize<Progress>(File.ReadAllText(FileIn(folder)))! : new Progress();

    public void Write(string folder) => File.WriteAllText(FileIn(folder), JsonSerializer.Serialize(this));

    static string FileIn(string folder) => Path.Combine(folder, "progress.json");
}
