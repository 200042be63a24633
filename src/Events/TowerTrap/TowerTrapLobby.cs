using Core.LiveOps.Traps;

namespace Core.LiveOps.TowerTrap;

/// <summary>
/// Who of a run's crowd stands where on the tower. All of it follows from the run's id and plan, so changing a salt or
/// an order changes what saved runs show.
/// </summary>
public static class TowerTrapLobby
{
    const int SlotSalt = 4_000_000, FallSalt = 5_000_000, OtherFallSalt = FallSalt + 1;

    /// <summary>
    /// How many of the visible bots fall at each step: never the same three times in a row, and -1 for an unknown level type.
    /// </summary>
    public static int[] BuildVisibleDrops(string? runId, string[] levelTypes, TowerTrapCrowdSettings crowd)
    {
        int[] drops = new int[levelTypes.Length];
        for (int i = 0; i < drops.Length; i++)
        {
            var range = crowd.FallsOf(levelTypes[i]);
            drops[i] = range == null ? -1 : range.Fewest + Draw(runId, i + 1, FallSalt, range.Most - range.Fewest + 1);
            if (range == null || range.Most == range.Fewest || i < 2 || drops[i] != drops[i - 1] || drops[i] != drops[i - 2])
                continue;
            int other = range.Fewest + Draw(runId, i + 1, OtherFallSalt, range.Most - range.Fewest);
            drops[i] = other >= drops[i] ? other + 1 : other;
        }

        return drops;
    }

    /// <summary>For each station the bot in each slot, or -1. A bot keeps its slot; the last stations aren't refilled.</summary>
    public static int[][] BuildStationSlots(string? runId, int[] dropSteps, int steps, int[] visibleDrops, int botSlots,
        int noRefillStations)
    {
        int refilled = Math.Max(0, steps - Math.Max(0, noRefillStations));
        Queue<int>[] pools = [.. Enumerable.Range(0, steps + 2).Select(static _ => new Queue<int>())];
        foreach (int bot in TrapLobby.CrowdOrder(runId, dropSteps.Length)) pools[Math.Min(dropSteps[bot], steps + 1)].Enqueue(bot);
        int[] shown = [.. Enumerable.Range(0, refilled + 1).Select(at => Math.Min(botSlots, dropSteps.Count(step => step > at)))];
        var wanted = new Queue<int>();
        int alive = dropSteps.Length, last = shown[refilled];
        for (int step = 1; step <= steps; step++)
        {
            bool isRefilled = step <= refilled;
            int dropped = pools[step].Count, before = isRefilled ? shown[step - 1] : last;
            int target = isRefilled && step <= visibleDrops.Length && visibleDrops[step - 1] >= 0 ? visibleDrops[step - 1]
                : alive < 1 ? 0 : (int)Math.Round((double)before * dropped / alive, MidpointRounding.AwayFromZero);
            int falls = Falling(target, before, dropped, isRefilled ? shown[step] : alive - dropped);
            for (int i = 0; i < falls; i++) wanted.Enqueue(step);
            if (!isRefilled) last -= falls;
            alive -= dropped;
        }

        for (int i = 0; i < last; i++) wanted.Enqueue(steps + 1);

        int[][] stations = new int[steps + 1][];
        int[] slots = [.. Enumerable.Repeat(-1, botSlots)];
        for (int station = 0; station <= steps; station++)
        {
            int[] free = [.. Enumerable.Range(0, botSlots).Where(slot => slots[slot] < 0 || dropSteps[slots[slot]] <= station)
                .OrderBy(slot => BotRoll.Roll01(runId, slot + station * 1000, SlotSalt))];
            int missing = station <= refilled ? shown[station] - (botSlots - free.Length) : 0;
            for (int i = 0; i < free.Length; i++) slots[free[i]] = i < missing ? Take(station) : -1;
            stations[station] = [.. slots];
        }

        return stations;

        int Take(int station)
        {
            while (wanted.TryDequeue(out int step))
            {
                if (step > station && pools[step].TryDequeue(out int bot)) return bot;
            }

            return pools.Skip(station + 1).LastOrDefault(static pool => pool.Count > 0)?.Dequeue() ?? -1;
        }
    }

    static int Draw(string? runId, int step, int salt, int count) =>
        Math.Min(count - 1, (int)(BotRoll.Roll01(runId, step, salt) * count));

    static int Falling(int target, int shown, int dropped, int keepAtMost) =>
        Math.Min(shown, dropped) is > 0 and var cap ? Math.Max(Math.Max(1, shown - keepAtMost), Math.Min(target, cap)) : 0;
}
