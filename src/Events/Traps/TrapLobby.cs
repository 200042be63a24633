namespace Core.LiveOps.Traps;

/// <summary>
/// The bots of a run. Their faces and fates follow from an id and the plan, so changing a salt or an order changes what saved
/// runs show.
/// </summary>
public static class TrapLobby
{
    /// <summary>The elimination step of those who finish.</summary>
    public const int Never = int.MaxValue;

    const int IconSalt = 1_000_000, FrameSalt = 2_000_000, CrowdSalt = 3_000_000;

    /// <summary>For each bot the step in which it drops out. The player counts as standing at every step of the plan.</summary>
    public static int[] BuildEliminationSteps(string? id, int[]? plan, int botCount)
    {
        int[] steps = [.. Enumerable.Repeat(Never, Math.Max(0, botCount))];
        var order = new Queue<int>(Enumerable.Range(0, steps.Length).OrderBy(bot => BotRoll.Roll01(id, bot, 0)));
        foreach (var (index, left) in (plan ?? []).Index())
        {
            while (order.Count > Math.Max(1, left) - 1) steps[order.Dequeue()] = index + 1;
        }

        return steps;
    }

    public static int CountRemainingAt(int[]? steps, int progress, bool playerAlive, int lobbySize) =>
        Math.Min((steps?.Count(step => step > progress) ?? 0) + (playerAlive ? 1 : 0), Math.Max(0, lobbySize));

    public static int CountBotWinners(int[]? steps) => steps.AsSpan().Count(Never);

    /// <summary>The bots in a shuffled order, another one for each step.</summary>
    public static int[] CrowdOrder(string? id, int botCount, int step = 0) => BotRoll.Shuffled(
        Enumerable.Range(0, botCount),
        count => Math.Min(count - 1, (int)(BotRoll.Roll01(id, count - 1, CrowdSalt + step) * count)));

    public static TrapEntry MakeBotEntry(string? id, int bot, int[] steps) =>
        new(false, HashInt(id, bot + IconSalt), HashInt(id, bot + FrameSalt), steps[bot]);

    public static int HashInt(string? id, int salt) => (int)(BotRoll.Roll01(id, salt, salt) * (1 << 24));
}

/// <summary>An entrant of a run. It stands on the stations below its elimination step.</summary>
public readonly record struct TrapEntry(bool IsPlayer, int IconIndex, int FrameIndex, int EliminationStep)
{
    public bool IsAliveAt(int progress) => progress < EliminationStep;
}
