using Foundation.JS;

namespace Core.LiveOps.TowerTrap;

/// <summary>A plan says how many players, the player included, are left after each step of a run.</summary>
public static class TowerTrapStepPlan
{
    const int UsualWinners = 7;
    const string LobbySizeName = "TOWER_TRAP_LOBBY_SIZE";

    public static List<TowerTrapWinnerWeight> DefaultWinnerTable() =>
    [
        .. new[] { 3, 4, 5, 6, 7, 10, 11, 9, 8, 7, 5, 4, 4, 3, 3, 3, 3, 2, 2, 1 }
            .Select(static (percent, i) => new TowerTrapWinnerWeight { WinnerCount = i + 1, Percent = percent }),
    ];

    /// <summary>Somebody has to drop at every step.</summary>
    public static int MaxWinnerCount(int lobbySize, int steps) => Math.Max(1, lobbySize - steps);

    public static int ClampWinnerCount(int winners, int lobbySize, int steps) => Math.Clamp(winners, 1, MaxWinnerCount(lobbySize, steps));

    public static bool CanDraw(List<TowerTrapWinnerWeight>? table, int lobbySize, int steps) => Usable(table, lobbySize, steps).Count > 0;

    public static int RollWinnerCount(List<TowerTrapWinnerWeight>? table, double roll01, int lobbySize, int steps)
    {
        var rows = Usable(table, lobbySize, steps);
        if (rows.Count == 0) return ClampWinnerCount(UsualWinners, lobbySize, steps);
        double target = rows.Sum(static row => (double)row.Percent) * (double.IsNaN(roll01) ? 0 : Math.Clamp(roll01, 0, 1)), total = 0;
        return (rows.Find(row => (total += row.Percent) > target) ?? rows[^1]).WinnerCount;
    }

    /// <summary>The built-in curve: a geometric decay that drops somebody at every step.</summary>
    public static int[] Build(int lobbySize, int steps, int winnerCount)
    {
        int[] plan = new int[steps = Math.Max(1, steps)];
        int lobby = Math.Max(steps + 1, lobbySize), winners = ClampWinnerCount(winnerCount, lobby, steps);
        for (int k = 0, before = lobby; k < steps; before = plan[k++])
        {
            int curve = (int)Math.Round(lobby * Math.Pow((double)winners / lobby, (k + 1.0) / steps));
            plan[k] = Math.Min(Math.Max(curve, steps + winners - k - 1), before - 1);
        }
        return plan;
    }

    public static bool IsValid(int[]? plan, int lobbySize, int steps, out string? reason)
    {
        reason = plan?.Length == steps ? null : $"{plan?.Length ?? 0} steps, expected {steps}";
        for (int k = 0, before = lobbySize; reason == null && k < steps; before = plan[k++])
        {
            if (plan![k] >= before) reason = $"step {k + 1} removes nobody ({before} to {plan[k]})";
            else if (plan[k] < 1) reason = $"step {k + 1} leaves nobody";
        }
        return reason == null;
    }

    /// <summary>Throws on any failure of the script, and on any answer that is no valid plan.</summary>
    public static int[] CalculateWithScript(string? source, string[]? levelTypes, int winnerCount, int lobbySize)
    {
        if (string.IsNullOrWhiteSpace(source)) throw new InvalidOperationException("step-plan script source is empty (no JSAsset assigned?)");
        if (levelTypes is not { Length: > 0 }) throw new ArgumentException("no level types", nameof(levelTypes));
        var engine = JS.CreateEngine().Execute(source);
        object? declared = engine.GetValue(LobbySizeName).ToObject();
        if (declared is not double size || Math.Truncate(size) != lobbySize)
            throw new InvalidOperationException($"script declares {LobbySizeName}={declared ?? "undefined"}, config uses {lobbySize}");
        var types = new Jint.Native.JsArray(engine, [.. levelTypes.Select(static type => (Jint.Native.JsValue)type)]);
        return ParseScriptPlan(engine.Invoke("calculateTowerTrapSteps", types, winnerCount).ToObject(), winnerCount, lobbySize, levelTypes.Length);
    }

    public static int[] ParseScriptPlan(object? result, int winnerCount, int lobbySize, int steps)
    {
        if (result is not object?[] values)
            throw new InvalidOperationException($"script returned {result?.GetType().Name ?? "null"} instead of an array");
        if (values.Length != steps) throw new InvalidOperationException($"script returned {values.Length} steps, expected {steps}");
        int[] plan =
        [
            .. values.Select(static (value, k) => value is double count && double.IsInteger(count) ? (int)count
                : throw new InvalidOperationException($"step {k + 1} is not a whole number: {value ?? "null"}")),
        ];
        if (!IsValid(plan, lobbySize, steps, out string? reason))
            throw new InvalidOperationException($"script plan invalid: {reason} ({Format(plan)})");
        return plan[^1] == winnerCount ? plan
            : throw new InvalidOperationException($"script plan ends at {plan[^1]}, expected {winnerCount} ({Format(plan)})");
    }

    public static string Format(int[]? plan) => string.Join(',', plan ?? []);

    static List<TowerTrapWinnerWeight> Usable(List<TowerTrapWinnerWeight>? table, int lobbySize, int steps) =>
        table?.FindAll(row => row.Percent > 0 && row.WinnerCount > 0 && row.WinnerCount <= MaxWinnerCount(lobbySize, steps)) ?? [];
}
