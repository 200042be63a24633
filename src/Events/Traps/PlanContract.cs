using Foundation.JS;
using Jint.Native;

namespace Core.LiveOps.Traps;

/// <summary>The contract of an event's plan script, and the wording of its errors.</summary>
/// <param name="Function">Gets the level types and the number of winners, and returns the plan.</param>
/// <param name="Unit">What one entry of a plan is called.</param>
public sealed record PlanContract(string Function, string Unit)
{
    /// <summary>Builds the error message from the number of players before and after a step.</summary>
    public required Func<int, int, string> NobodyDrops { get; init; }

    public required Func<int, string> NobodyLeft { get; init; }

    public required string NotWhole { get; init; }

    public static void CheckScriptConstant(Jint.Engine engine, string name, int expected)
    {
        object? declared = engine.GetValue(name).ToObject();
        if (declared is not double value || Math.Truncate(value) != expected)
            throw new InvalidOperationException($"script declares {name}={declared ?? "undefined"}, config uses {expected}");
    }

    /// <summary>Throws on any failure of the script, and on any answer that is no valid plan.</summary>
    /// <param name="constants">The globals that the script must declare.</param>
    public int[] Calculate(string? source, IReadOnlyList<string> levelTypes, int winners, int lobbySize,
        params ReadOnlySpan<(string Name, int Value)> constants)
    {
        if (string.IsNullOrWhiteSpace(source))
            throw new InvalidOperationException($"{Unit}-plan script source is empty (no JSAsset assigned?)");
        var engine = JS.CreateEngine().Execute(source);
        foreach (var (name, value) in constants) CheckScriptConstant(engine, name, value);
        var types = new JsArray(engine, [.. levelTypes.Select(static type => (JsValue)type)]);
        return ParsePlan(engine.Invoke(Function, types, winners).ToObject(), winners, lobbySize, levelTypes.Count);
    }

    public int[] ParsePlan(object? result, int winners, int lobbySize, int length)
    {
        if (result is not object?[] values)
            throw new InvalidOperationException($"script returned {result?.GetType().Name ?? "null"} instead of an array");
        if (values.Length != length)
            throw new InvalidOperationException($"script returned {values.Length} {Unit}s, expected {length}");
        int[] plan =
        [
            .. values.Select((value, k) => value is double count && double.IsInteger(count) ? (int)count
                : throw new InvalidOperationException($"{Unit} {k + 1} {NotWhole}: {value ?? "null"}")),
        ];
        if (!IsValidPlan(plan, lobbySize, length, out string? reason))
            throw new InvalidOperationException($"script plan invalid: {reason} ({TrapPlan.Format(plan)})");
        return plan[^1] == winners ? plan
            : throw new InvalidOperationException($"script plan ends at {plan[^1]}, expected {winners} ({TrapPlan.Format(plan)})");
    }

    public bool IsValidPlan(int[]? plan, int lobbySize, int length, out string? reason)
    {
        reason = plan?.Length == length ? null : $"{plan?.Length ?? 0} {Unit}s, expected {length}";
        for (int k = 0, before = lobbySize; reason == null && k < length; before = plan[k++])
        {
            if (plan![k] >= before) reason = $"{Unit} {k + 1} {NobodyDrops(before, plan[k])}";
            else if (plan[k] < 1) reason = $"{Unit} {k + 1} {NobodyLeft(plan[k])}";
        }

        return reason == null;
    }
}
