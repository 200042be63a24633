using System.Globalization;
using System.Numerics;
using Engine.Input;

namespace Driver;

/// <summary>
/// The decisions of a random player, played as lines of a script. When one fails, there is a script that plays them again.
/// </summary>
sealed class Steps(Session session)
{
    const int MostPrinted = 12;

    readonly List<string> m_lines = [];

    /// <summary>As scripts count: from the upper left corner.</summary>
    public static string At(Vector2 place) => FormattableString.Invariant($"{place.X:0} {Screen.Height - place.Y:0}");

    public void Wait(int frames) => Play($"wait {frames * Session.FrameSeconds:0.####}");

    /// <exception cref="ScriptException">The step has failed, or was followed by an error.</exception>
    public void Play(FormattableString text)
    {
        var line = ScriptLine.Parse(session.LinesBefore.Count + m_lines.Count + 1, text.ToString(CultureInfo.InvariantCulture));
        m_lines.Add(line.Text);
        try
        {
            line.Command.Run(session, line.Values);
            if (session.Problems.Report(line)) throw session.Failure("an error was logged, or a fault is on the screen");
        }
        catch (ScriptException e) { throw new ScriptException($"{e.Message}\n{Describe()}"); }
    }

    string Describe()
    {
        string script = Path.Combine(session.Output, "steps.txt");
        File.WriteAllLines(script, [.. session.LinesBefore, .. m_lines]);
        return $"The last steps were\n{string.Join('\n', m_lines.TakeLast(MostPrinted))}\n{script} plays all of them again.";
    }
}
