using System.Globalization;
using Engine.Drawing;
using Foundation;

namespace Desktop.Start;

/// <summary>The program's command-line options.</summary>
public sealed record StartOptions
{
    public const string Help = """
        --scene NAME       open this scene instead of the game
        --level N          play this level, or COLLECTION/N
        --size WxH         size of the window, such as 540x960
        --data FOLDER      keep the player's files in this folder
        --language CODE    such as en or tr
        --link ADDRESS     what the system hands over when the player follows a link into the game
        --server ADDRESS   play online, with the hub at this address
        --admin            F1 opens the developers' options panel
        --quality NAME     full, plain, lean or least; without it, the best that runs smoothly
        --mute             without sound
        --frames N         end after N frames
        --verbose          repeat the log in the terminal
        --help             show this list
        """;

    public string? Scene { get; init; }

    /// <summary>The level's number, perhaps with a collection before it: "12" or "test_toys/1".</summary>
    public string? Level { get; init; }

    public (int Width, int Height)? Size { get; init; }

    public string? DataFolder { get; init; }

    public string? Language { get; init; }

    public string? Link { get; init; }

    public string? Server { get; init; }

    public bool Admin { get; init; }

    public DrawQuality? Quality { get; init; }

    public bool Mute { get; init; }

    public int? Frames { get; init; }

    public bool Verbose { get; init; }

    /// <summary>Checked before parsing, so that help is shown even if other arguments are wrong.</summary>
    public static bool AsksForHelp(IEnumerable<string> arguments) => arguments.Any(argument => argument is "--help" or "-h");

    /// <summary>Throws for the first invalid argument, and names it.</summary>
    public static StartOptions Parse(IReadOnlyList<string> arguments)
    {
        var options = new StartOptions();
        for (int i = 0; i < arguments.Count; i++)
        {
            string name = arguments[i];
            options = name switch
            {
                "--scene" => options with { Scene = Next() },
                "--level" => options with { Level = Next() },
                "--size" => options with { Size = ParseSize(Next()) },
                "--data" => options with { DataFolder = Next() },
                "--language" => options with { Language = Next() },
                "--link" => options with { Link = Next() },
                "--server" => options with { Server = ParseAddress(Next()) },
                "--frames" => options with { Frames = ParseCount(Next()) },
                "--admin" => options with { Admin = true },
                "--quality" => options with { Quality = ParseQuality(Next()) },
                "--mute" => options with { Mute = true },
                "--verbose" => options with { Verbose = true },
                _ => throw new StartException($"Unknown option {name}. Known are:\n{Help}"),
            };

            string Next() => ++i < arguments.Count && !string.IsNullOrWhiteSpace(arguments[i])
                ? arguments[i]
                : throw new StartException($"{name} needs a value.");
        }

        return options;
    }

    static string ParseAddress(string text) => WebAddress.IsSafe(text)
        ? text
        : throw new StartException($"\"{text}\" is not an address such as https://host/game; http is for this machine only.");
    static DrawQuality ParseQuality(string name) =>
        DrawQuality.All.FirstOrDefault(quality => quality.Name == name)
            ?? throw new StartException($"\"{name}\" is none of {string.Join(", ", DrawQuality.All.Select(q => q.Name))}.");

    static int ParseCount(string text) =>
        int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out int count)
            ? count
            : throw new StartException($"\"{text}\" is not a number.");

    public static (int Width, int Height) ParseSize(string text)
    {
        string[] parts = text.Split('x');
        return parts.Length == 2
            && int.TryParse(parts[0], NumberStyles.None, CultureInfo.InvariantCulture, out int width)
            && width is >= GameWindow.LeastSize and <= 16384
            && int.TryParse(parts[1], NumberStyles.None, CultureInfo.InvariantCulture, out int height)
            && height is >= GameWindow.LeastSize and <= 16384
            ? (width, height)
            : throw new StartException($"\"{text}\" is not a size such as 1080x1920.");
    }
}
