using System.Text.Json;

namespace Driver;

/// <summary>What a script carries from one life of the program to the next, in a file beside the player's folder.</summary>
sealed class Progress
{
    /// <summary>The first is a Monday morning, so that what depends on the date is the same in every run.</summary>
    public DateTimeOffset Now { get; set; } = new(2026, 1, 5, 10, 0, 0, TimeSpan.Zero);

    public string Size { get; set; } = "1080x1920";

    public Look Look { get; init; }

    /// <summary>Problems that contain one of these texts don't count.</summary>
    public List<string> Allowed { get; init; } = [];

    /// <summary>For whatever else a command wants to hold over a restart.</summary>
    public Dictionary<string, string> Notes { get; init; } = [];

    public bool HasProblems { get; set; }

    /// <summary>Tells a life that ended with "kill" from one that crashed.</summary>
    public int LivesPlayed { get; set; }

    public static Progress Read(string folder) =>
        File.Exists(FileIn(folder)) ? JsonSerializer.Deserialize<Progress>(File.ReadAllText(FileIn(folder)))! : new Progress();

    public void Write(string folder) => File.WriteAllText(FileIn(folder), JsonSerializer.Serialize(this));

    static string FileIn(string folder) => Path.Combine(folder, "progress.json");
}
