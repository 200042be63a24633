/*
 * Turns the authored text of a condition into a parameter index, a test and a number, and checks
 * it against parameter values. Read resolves the name once, so Holds needs only the index; the
 * values must be in the order of the controller's parameters.
 */
using System.Globalization;
using Engine.Content;

namespace Engine.Animation;

/// <summary>A test of a parameter that must pass for a transition to be taken.</summary>
readonly record struct Condition(int Parameter, Condition.Test Kind, double Value, bool IsNegated)
{
    /// <summary>
    /// The names are the words of the authored text, in any case, so renaming one breaks existing
    /// conditions.
    /// </summary>
    public enum Test
    {
        Is,
        Above,
        Below,
    }

    public bool Holds(ReadOnlySpan<double> parameters)
    {
        // Text that couldn't be read has index -1 and fails here, before negation could turn it
        // true.
        if (Parameter < 0) return false;
        double now = parameters[Parameter];
        bool holds = Kind switch
        {
            Test.Is => now == Value,
            Test.Above => now > Value,
            _ => now < Value,
        };
        // "not speed above 2" holds at 2 and below.
        return holds != IsNegated;
    }

    public static Condition Read(string text, AnimatorController controller, Action<string> report)
    {
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        bool isNegated = words[0] == "not";
        if (isNegated) words = words[1..];
        string name = words.Length > 0 ? words[0] : "";
        int parameter = controller.IndexOf(Animator.HashOf(name));
        if (parameter < 0)
        {
            report($"waits for \"{name}\", which is no parameter"
                + Suggestion.For(name, controller.Parameters.Select(static p => p.Name)));
            return new Condition(-1, Test.Is, 0, false);
        }

        bool isSwitch = controller.Parameters[parameter].Kind is ParameterKind.Bool or ParameterKind.Trigger;
        // On is exactly 1, as SetBool and SetTrigger store it.
        if (isSwitch && words.Length == 1) return new Condition(parameter, Test.Is, 1, isNegated);
        if (!isSwitch && words.Length == 3 && double.TryParse(words[2], CultureInfo.InvariantCulture, out double value)
            && Enum.TryParse(words[1], ignoreCase: true, out Test test)) return new Condition(parameter, test, value, isNegated);

        string expected = isSwitch
            ? $"\"{name}\" or \"not {name}\""
            : $"\"{name} above 2\", \"{name} below 2\" or \"{name} is 2\"";
        report($"waits for \"{text}\"; expected {expected}.");
        return new Condition(-1, Test.Is, 0, false);
    }
}
