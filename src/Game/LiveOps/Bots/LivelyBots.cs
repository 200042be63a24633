using Core.UI;

namespace Core.LiveOps;

/// <summary>
/// Keeps simulated rivals from looking like a table that is played by the minute. We ship with the setting "lively_bots" on;
/// without it, a round follows from its id and its table alone.
/// </summary>
public static class LivelyBots
{
    /// <summary>Scores change only on these, counted from the round's start.</summary>
    public const long TickMs = 10 * TimeSpan.MillisecondsPerSecond;

    /// <summary>Each of so many rivals in a row has a tick of its own in every minute.</summary>
    const int TicksInUse = 5;

    static bool AreOn => Config.Get("lively_bots", false);

    /// <summary>Makes a round's rivals. Two friends who compare their tables find others in each.</summary>
    public static Random RandomOf(string? roundId) =>
        new((int)BotRoll.StableHash(AreOn ? $"{roundId}_{PlayerProfile.Name}" : roundId));

    /// <summary>
    /// All names in random order, each with its look: an index that views wrap around to an avatar and a frame. A name always has the
    /// same look. Rivals whose avatar neither the player nor an earlier one has come first, and the player's namesake last.
    /// </summary>
    public static List<(string Name, int Look)> Cast(IReadOnlyList<string> names, Random random)
    {
        var shuffled = BotRoll.Shuffled(names.Select(static (name, look) => (Name: name, Look: look)), random.Next);
        if (!AreOn) return [.. shuffled.Select(rival => (rival.Name, random.Next()))];

        int own = AssetResourceManager.ValidIcon(PlayerProfile.Icon);
        var alike = shuffled.OrderBy(IsNamesake).GroupBy(static rival => rival.Look % AssetResourceManager.KnownIcons);
        var turns = alike.SelectMany(group => group.Select((rival, turn) => (Rival: rival, Turn: group.Key == own ? turn + 1 : turn)));
        return [.. turns.OrderBy(static each => each.Turn).Select(static each => each.Rival).OrderBy(IsNamesake)];

        static bool IsNamesake((string Name, int Look) rival) => rival.Name == PlayerProfile.Name;
    }

    /// <summary>Ties are ranked by id. By number, the table would list the rivals by their strength at the start.</summary>
    public static string IdOf(int rival, string name) => AreOn ? $"bot_{name}" : $"bot_{rival}";

    /// <summary>How far a rival plays ahead of the clock, so that not all score at once, and none in a round's last seconds.</summary>
    public static long LeadMs(int rival = 0) => AreOn ? (1 + rival % TicksInUse) * TickMs : 0;

    /// <summary>Rivals that rest for hours, and equally long, would all move at the same moments.</summary>
    public static int WarmupOf(int warmupMinutes, int cooldownMinutes, Random random) =>
        AreOn ? warmupMinutes + random.Next(cooldownMinutes) : warmupMinutes;
}
