/*
 * Measures sound files with Hearing, prints a line for each and marks values past the limits
 * below. Write either takes the named files as plain recordings or reads the clips and volumes
 * from the game's assets; then Takes lists the clips, GroupOf sorts them into groups, and Print
 * returns each loudness so that Write can compare the takes of a group.
 */
using System.Globalization;
using System.Xml.Linq;

namespace Art.Sound;

/// <summary>
/// Prints what sounds and recordings measure, and marks what a player would mind. Sounds of the game count at the volume of their
/// assets. Those that take turns belong together: the takes of one sound, all hits, all breaks, all blasts, all rewards, and all
/// jingles. Nothing may be louder than the win.
/// </summary>
static class SoundReport
{
    const double MaxPeak = -.5, MaxLoss = 6, MaxShrillness = -1, MaxDelay = 30, MaxSpread = 4, MaxLean = 1.5;

    static readonly string[] s_blasts = ["bomb", "tnt", "shot", "shot-big"], s_rewards = ["unlock", "coins", "buy", "bell", "find"];

    /// <summary>
    /// Measured at first use and then kept. Print asks for it only for sounds of the game, so a
    /// report on named files works without the win.
    /// </summary>
    static readonly Lazy<double> s_win = new(() => Hearing.Of(FileOf("music/win")).LastingLoudness);

    /// <summary>All sounds of the game unless files are named.</summary>
    public static void Write(string[] files)
    {
        Console.WriteLine("seconds    peak  loudness  small speaker  shrill");
        if (files.Length > 0)
        {
            foreach (string file in files) Print(Path.GetFileName(file), Hearing.Of(Path.GetFullPath(file)), 0, isRecording: true);
            return;
        }

        var assets = Directory.GetFiles(Folders.Content, "*.xml", SearchOption.AllDirectories)
            .Order(StringComparer.Ordinal).Select(XElement.Load).Where(asset => asset.Name == "SfxAsset" && asset.Attribute("clips") != null);
        foreach (var group in assets.SelectMany(Takes).GroupBy(GroupOf))
        {
            // ToList makes each take print once; without it, Max and Min would each run the query,
            // measuring and printing all takes again.
            var loudness = group.Select(take => Print(take.Clip, Hearing.Of(FileOf(take.Clip)), take.VolumeDb)).ToList();
            if (loudness.Max() - loudness.Min() is > MaxSpread and var spread) Console.WriteLine($"  ! {group.Key}: {spread:0.0} dB apart");
        }
    }

    static IEnumerable<(string Clip, double VolumeDb)> Takes(XElement asset)
    {
        double volume = double.Parse(asset.Attribute("volume")?.Value ?? "1", CultureInfo.InvariantCulture);
        // Volume is a factor, turned into decibels to be added to loudness: 1 gives 0 dB, .5 about
        // -6 dB, and 0 minus infinity.
        return asset.Attribute("clips")!.Value.Split(',', StringSplitOptions.TrimEntries).Select(clip => (clip, 20 * Math.Log10(volume)));
    }

    static string GroupOf((string Clip, double VolumeDb) take)
    {
        // Dropping the take number turns shot-2 into shot, a blast. Whole names are compared
        // before the first word counts, so shot-big is a blast too, while bomb-stick stays a group
        // of its own.
        string name = Path.GetFileName(take.Clip).TrimEnd([.. "-0123456789"]);
        string kind = name.Split('-')[0];
        if (take.Clip.StartsWith("music/", StringComparison.Ordinal)) return "jingle";
        if (s_blasts.Contains(name)) return "blast";
        if (s_rewards.Contains(name)) return "reward";
        return kind is "hit" or "break" or "reward" ? kind : name;
    }

    static string FileOf(string clip) => Path.Combine(Folders.Content, clip + ".ogg");

    static double Print(string name, Hearing sound, double volumeDb, bool isRecording = false)
    {
        // The asset's volume counts for loudness and the comparison with the win; peak, speaker
        // loss, shrillness and lean are judged on the file as it is.
        double loudness = sound.Loudness + volumeDb;
        string marks = string.Concat(
            sound.PeakDb > MaxPeak ? "  ! too loud" : "",
            !isRecording && sound.LastingLoudness + volumeDb > s_win.Value ? "  ! louder than the win" : "",
            sound.SmallSpeakerLoss > MaxLoss ? "  ! lost on small speakers" : "",
            sound.Shrillness > MaxShrillness ? "  ! shrill" : "",
            Math.Abs(sound.Lean) > MaxLean ? $"  ! leans to the {(sound.Lean > 0 ? "left" : "right")}" : "",
            !isRecording && sound.Delay > MaxDelay ? $"  ! begins after {sound.Delay:0} ms" : "");
        Console.WriteLine(
            $"{sound.Seconds,7:0.00} {sound.PeakDb,7:0.0} {loudness,9:0.0} {-sound.SmallSpeakerLoss,14:0.0} {sound.Shrillness,7:0.0}  {name}{marks}");
        return loudness;
    }
}
