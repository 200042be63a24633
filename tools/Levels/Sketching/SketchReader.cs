using System.Numerics;
using System.Text.Json;
using System.Text.Json.Nodes;
using Core.Gameplay;
using Foundation;

namespace Levels;

/// <summary>Reads the sketches line by line; the README describes the language.</summary>
sealed class SketchReader
{
    /// <summary>In the order of the indexed backgrounds of the GameplayBackgroundLoaderService.</summary>
    static readonly string[] s_backgrounds = ["beach", "forest", "meadow"];

    readonly List<LevelSketch> m_levels = [];
    readonly List<StageSketch> m_stages = [];
    List<string> m_rows = [];
    Words m_layer = new("");

    StageSketch Stage => m_stages.Count > 0 ? m_stages[^1] : throw new SketchException("a level has to begin first.");

    /// <summary>The levels of all files of a folder, in the order of their names.</summary>
    public static List<LevelSketch> ReadAll(string folder)
    {
        var reader = new SketchReader();
        var mistakes = new List<string>();
        foreach (string file in Directory.GetFiles(folder, "*.txt").Order(StringComparer.Ordinal))
        {
            foreach (var (index, line) in File.ReadLines(file).Append("end").Index())
            {
                try { reader.ReadLine(line, file, index); }
                catch (Exception e) when (e is SketchException or FormatException or JsonException or IndexOutOfRangeException)
                {
                    mistakes.Add($"{Path.GetFileName(file)}({index + 1}): {e.Message}");
                }
            }
        }

        return mistakes.Count == 0 ? reader.m_levels : throw new SketchException(string.Join('\n', mistakes));
    }

    void ReadLine(string line, string file, int index)
    {
        if (line.StartsWith(' '))
        {
            m_rows.Add(line);
            return;
        }

        EndPicture();
        if (line.Length == 0 || line[0] == '#') return;
        string command = line.Split(' ')[0], rest = line[command.Length..].Trim();
        switch (command)
        {
            case "level": BeginLevel(rest, file, index); break;
            case "stage": BeginStage(rest); break;
            case "layer": m_layer = new Words(rest, StageSketch.LayerOptions); break;
            case "place": Place(rest); break;
            case "rope": AddRope([.. Words.Split(rest).Select(Words.Parse)]); break;
            case "end": EndLevel(); break;
            default: throw new SketchException($"no line begins with \"{command}\".");
        }
    }

    /// <summary>Parses a line such as "The lighthouse: hard beach balls 12".</summary>
    void BeginLevel(string text, string file, int index)
    {
        EndLevel();
        string[] parts = text.Split(':');
        var words =
            new Words(parts.ElementAtOrDefault(1) ?? "", ["hard", "superhard", "water", "desert", "balls", "encore", .. s_backgrounds]);
        var level = new LevelSketch(m_levels.Count + 1, parts[0], file, index) { Replaces = (int)words.Number("encore") };
        var data = level.Data;
        data.MoveCount = (int)words.Number("balls", data.MoveCount);
        data.Difficulty = words.Has("superhard") ? LevelDifficulty.SuperHard : words.Has("hard") ? LevelDifficulty.Hard : default;
        data.BackgroundIndex = Array.FindIndex(s_backgrounds, words.Has);
        data.Arena = words.Has("water") ? LevelArena.Water : words.Has("desert") ? LevelArena.Desert : default;
        m_levels.Add(level);
        BeginStage("");
    }

    void BeginStage(string layer)
    {
        m_stages.Add(new StageSketch());
        m_layer = new Words(layer, StageSketch.LayerOptions);
    }

    void EndPicture()
    {
        if (m_rows.Count == 0) return;
        var (rows, layer) = (m_rows, m_layer);
        (m_rows, m_layer) = ([], new Words(""));
        Stage.AddPicture(new Picture(rows), layer);
    }

    void EndLevel()
    {
        StageSketch[] stages = [.. m_stages];
        m_stages.Clear();
        foreach (var (index, stage) in stages.Index())
            m_levels[^1].Data.Entities!.AddRange(stage.Build(m_levels[^1].Name, stages.Length > 1 ? index + 1 : 0));
    }

    /// <summary>Parses a line such as "Hammer 0 9 -3 {"cycleDur": 3}".</summary>
    void Place(string text)
    {
        int json = text.IndexOf('{');
        string[] words = Words.Split(json < 0 ? text : text[..json]);
        var place = new Vector3(Words.Parse(words[1]), Words.Parse(words[2]), Words.Parse(words[3]));
        Stage.Place(words[0], place, json < 0 ? null : JsonNode.Parse(text[json..])!.AsObject());
    }

    void AddRope(float[] ends) => Stage.AddRope(new Vector3(ends[0], ends[1], 0), new Vector3(ends[2], ends[3], 0));
}
