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

    const int Looks = AssetResourceManager.KnownIcons * AssetResourceManager.KnownFrames;

    static bool AreOn => Config.Get("lively_bots", false);

    /// <summary>Makes a round's rivals. Two friends who compare their tables find others in each.</summary>
    public static Random RandomOf(string? roundId) =>
        new((int)BotRoll.StableHash(AreOn ? $"{roundId}_{PlayerProfile.Name}" : roundId));

    /// <summary>
    /// All names in random order, each with a look, which views wrap around to an avatar and a frame. The player's name comes last,
    /// nobody has the player's avatar, and neighbours have different ones.
    /// </summary>
    public static List<(string Name, int Look)> Cast(IReadOnlyList<string> names, Random random)
    {
        string[] shuffled = BotRoll.Shuffled(names, random.Next);
        if (!AreOn) return [.. shuffled.Select(name => (name, random.Next()))];

        var looks = Enumerable.Range(random.Next(Looks), 2 * names.Count)
            .Where(static look => look % AssetResourceManager.KnownIcons != AssetResourceManager.ValidIcon(PlayerProfile.Icon));
        return [.. shuffled.OrderBy(static name => name == PlayerProfile.Name).Zip(looks)];
    }

    /// <summary>Equal scores stand in the order of the ids, and numbers would tell at the start who is strong.</summary>
    public static string IdOf(int rival, string name) => AreOn ? $"bot_{name}" : $"bot_{rival}";

    /// <summary>The rival is so far ahead of the clock: one scores after the other, and none in a round's last seconds.</summary>
    public static long LeadMs(int rival = 0) => AreOn ? (1 + rival % TicksInUse) * TickMs : 0;

    /// <summary>Rivals that rest for hours, and equally long, would all move at the same moments.</summary>
    public static int WarmupOf(int warmupMinutes, int cooldownMinutes, Random random) =>
        AreOn ? warmupMinutes + random.Next(cooldownMinutes) : warmupMinutes;
}
