namespace Driver;

/// <summary>
/// A script's lines, split into lives (runs of the program): each ends with "stop", "kill" or the next "start".
/// </summary>
sealed class Script
{
    public List<List<ScriptLine>> Lives { get; } = [[]];

    /// <summary>Every line is checked here, before anything is played.</summary>
    public static Script Read(string path)
    {
        if (!File.Exists(path)) throw new ScriptException($"There is no script {path}.");
        var script = new Script();
        foreach (var (index, text) in File.ReadLines(path).Select(line => line.Trim()).Index())
        {
            if (text.Length == 0 || text[0] == '#') continue;
            try { script.Add(ScriptLine.Parse(index + 1, text)); }
            catch (ScriptException e) { throw new ScriptException($"Line {index + 1}: {text}: {e.Message}"); }
        }

        script.Lives.RemoveAll(life => life.Count == 0);
        return script;
    }

    void Add(ScriptLine line)
    {
        if (line.Command.Name == "start" && Lives[^1].Exists(earlier => earlier.Command.Name == "start")) Lives.Add([]);
        Lives[^1].Add(line);
        if (line.Command.Name is "stop" or "kill") Lives.Add([]);
    }
}
