namespace Core.LiveOps.Traps;

/// <summary>A plan says how many players, the player included, are left after each stage of a run.</summary>
public static class TrapPlan
{
    const int UsualWinners = 7;

    /// <summary>Somebody has to drop out at every stage.</summary>
    public static int MaxTargetWinnerCount(int lobbySize, int stageCount) => Math.Max(1, lobbySize - stageCount);

    public static int ClampTargetWinnerCount(int targetWinnerCount, int lobbySize, int stageCount) =>
        Math.Clamp(targetWinnerCount, 1, MaxTargetWinnerCount(lobbySize, stageCount));

    public static bool IsUsableRow(WinnerCountWeight row, int maximum) =>
        row.Percent > 0 && row.WinnerCount >= 1 && row.WinnerCount <= maximum;

    public static List<WinnerCountWeight> UsableRows(IReadOnlyList<WinnerCountWeight>? table, int lobbySize, int stageCount) =>
        [.. (table ?? []).Where(row => IsUsableRow(row, MaxTargetWinnerCount(lobbySize, stageCount)))];

    public static int RollFinalWinnerCount(IReadOnlyList<WinnerCountWeight>? table, double roll01, int lobbySize, int stageCount)
    {
        var rows = UsableRows(table, lobbySize, stageCount);
        if (rows.Count == 0) return ClampTargetWinnerCount(UsualWinners, lobbySize, stageCount);
        double threshold = rows.Sum(static row => (double)row.Percent) * (double.IsNaN(roll01) ? 0 : Math.Clamp(roll01, 0, 1));
        double total = 0;
        return (rows.Find(row => (total += row.Percent) > threshold) ?? rows[^1]).WinnerCount;
    }

    /// <summary>The built-in curve: a geometric decay that drops somebody at every stage.</summary>
    public static int[] BuildFallbackPlan(int lobbySize, int stageCount, int targetWinnerCount)
    {
        int stages = Math.Max(1, stageCount), lobby = Math.Max(stages + 1, lobbySize);
        int winners = ClampTargetWinnerCount(targetWinnerCount, lobby, stages);
        int[] plan = new int[stages];
        for (int k = 0, before = lobby; k < stages; before = plan[k++])
        {
            int curve = (int)Math.Round(lobby * Math.Pow((double)winners / lobby, (k + 1.0) / stages));
            plan[k] = Math.Min(Math.Max(curve, stages + winners - k - 1), before - 1);
        }

        return plan;
    }

    /// <summary>A level's difficulty as the scripts know it.</summary>
    public static string LevelTypeToken(LevelDifficulty difficulty) =>
        difficulty switch { LevelDifficulty.Hard => "H", LevelDifficulty.SuperHard => "SH", _ => "N" };

    public static string Format(IEnumerable<int>? plan) => string.Join(',', plan ?? []);

    /// <summary>One finisher's coins, rounded up to tens.</summary>
    public static int RewardShare(int pot, int winners) =>
        pot < 1 ? 0 : int.CreateSaturating((pot / Math.Max(1, winners) + 9L) / 10 * 10);
}
