using Engine.Objects;

namespace Engine.Animation;

/// <summary>A transition from one state to another.</summary>
sealed class Transition
{
    Condition[] m_conditions = [];
    bool m_usesTrigger;

    /// <summary>Empty for any state.</summary>
    [Authored] public string From { get; private set; } = "";

    [Authored] public string To { get; private set; } = "";

    /// <summary>
    /// Comma-separated conditions that must all hold: "Break", "not Muted", "step above 2", "speed below 0.5", "not step is 3".
    /// </summary>
    [Authored] public string When { get; private set; } = "";

    /// <summary>Waits until the state has played that many times its length; in a loop, for that share of any round.</summary>
    [Authored] public float? ExitTime { get; private set; }

    /// <summary>Seconds in which one state fades into the other.</summary>
    [Authored] public float Blend { get; private set; }

    public AnimatorState? Target { get; private set; }

    public void Connect(AnimatorController controller, AnimatorState? target, Action<string> report)
    {
        Target = target;
        m_conditions = [.. When.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
            .Select(text => Condition.Read(text, controller, mistake => report($"The transition {this} {mistake}")))];
        m_usesTrigger = Array.Exists(m_conditions, c =>
            c.Parameter >= 0 && controller.Parameters[c.Parameter].Kind == ParameterKind.Trigger);
        if (m_conditions.Length == 0 && ExitTime == null) report($"The transition {this} needs a \"when\" or an \"exitTime\".");
    }

    /// <param name="before">How often the state had played through at the last frame, and how often it has now.</param>
    public bool IsOpen(AnimatorState current, double before, double now, ReadOnlySpan<double> parameters)
    {
        // An any-state transition excludes its own target, or a condition that stays true would restart the state for ever.
        if (Target == null || (ReferenceEquals(Target, current) && From.Length == 0 && !m_usesTrigger)) return false;
        if (ExitTime is { } exit && !HasPassed(exit, current.Loops, before, now)) return false;
        foreach (var condition in m_conditions)
        {
            if (!condition.Holds(parameters)) return false;
        }

        return true;
    }

    /// <summary>Resets the triggers that this transition consumed.</summary>
    public void UseTriggers(AnimatorController controller, Span<double> parameters)
    {
        if (!m_usesTrigger) return;
        foreach (var condition in m_conditions)
        {
            if (controller.Parameters[condition.Parameter].Kind == ParameterKind.Trigger) parameters[condition.Parameter] = 0;
        }
    }

    public override string ToString() => $"{(From.Length > 0 ? From : "from any state")} to {To}";

    static bool HasPassed(float exit, bool loops, double before, double now) =>
        !loops || exit >= 1 ? now >= exit : Math.Floor(now - exit) > Math.Floor(before - exit);
}
