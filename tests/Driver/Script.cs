namespace Driver;

/// <summary>The commands of a script, parted into the program's lives: each ends with its "stop".</summary>
public sealed class Script
{
    public const string Help = """
        size WxH                     the window's size, before start or later
        start [OPTIONS]              those of the program itself, such as --scene toys
        wait SECONDS
        until scene NAME SECONDS
        until object NAME SECONDS    an active object
        until text WORD SECONDS      shown by an active object
        tap X Y | tap NAME           pixels from the upper left corner, or an object
        drag X Y X Y SECONDS
        key NAME
        type TEXT
        play SECONDS                 plays the level, and fails unless it is won in that time
        shot NAME                    a picture in OUTPUT
        record NAME                  the sound from here to the next record or the end, as a WAV file in OUTPUT
        print                        open scenes and screens as one line of JSON
        stop
        """;

    static readonly Dictionary<string, Range> s_argumentCounts = new()
    {
        ["size"] = 1..1,
        ["start"] = 0..99,
        ["wait"] = 1..1,
        ["until"] = 3..3,
        ["tap"] = 1..2,
        ["drag"] = 5..5,
        ["key"] = 1..1,
        ["type"] = 0..999,
        ["play"] = 1..1,
        ["shot"] = 1..1,
        ["record"] = 1..1,
        ["print"] = 0..0,
        ["stop"] = 0..0,
    };

    public List<List<ScriptLine>> Lives { get; } = [];

    public static Script Read(string path)
    {
        var script = new Script();
        var life = new List<ScriptLine>();
        int number = 0;
        foreach (string text in File.ReadLines(path))
        {
            number++;
            string trimmed = text.Trim();
            if (trimmed.Length == 0 || trimmed[0] == '#') continue;
            var line = Parse(number, trimmed);
            if (line.Command == "start" && life.Exists(l => l.Command == "start")) script.EndLife(ref life);
            life.Add(line);
            if (line.Command == "stop") script.EndLife(ref life);
        }

        script.EndLife(ref life);
        return script;
    }

    void EndLife(ref List<ScriptLine> life)
    {
        if (life.Count > 0) Lives.Add(life);
        life = [];
    }

    static ScriptLine Parse(int number, string text)
    {
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (!s_argumentCounts.TryGetValue(words[0], out var counts))
            throw new ScriptException($"Line {number}: there is no command \"{words[0]}\".\n{Help}");
        int count = words.Length - 1;
        if (count < counts.Start.Value || count > counts.End.Value)
            throw new ScriptException($"Line {number}: \"{text}\" has {count} values.\n{Help}");
        return new ScriptLine(number, text, words[0], words[1..]);
    }
}
