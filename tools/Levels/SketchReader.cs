using System.Globalization;
using System.Numerics;
using System.Text.Json;
using System.Text.Json.Nodes;
using Core;
using Core.Gameplay;
using Engine.Maths;

namespace Levels;

/// <summary>Reads all levels of a sketch; see the README beside it.</summary>
sealed class SketchReader
{
    /// <summary>Between neighbours, so that they don't rub.</summary>
    const float Gap = 0.1f;

    const float DotWidth = 0.5f;
    const float TableDepth = 3.2f;

    readonly List<LevelSketch> m_levels = [];
    readonly List<List<Item>> m_rows = [];

    /// <summary>From where to where a toy on the table reaches, and how high.</summary>
    readonly List<(float Left, float Right, float Top)> m_tops = [];

    Vector3 m_table;

    /// <summary>The middle of the rows to come.</summary>
    Vector3 m_stack;

    int m_stage;

    /// <summary>One thing of a row, or air if it has no id.</summary>
    readonly record struct Item(string? Id, float Angle, string? Custom, Bounds Size);

    LevelSketch Level => m_levels.Count > 0 ? m_levels[^1] : throw new SketchException("a level has to begin first.");

    public static List<LevelSketch> Read(string path)
    {
        var reader = new SketchReader();
        int number = 0;
        foreach (string line in File.ReadLines(path).Append("end"))
        {
            number++;
            try { reader.ReadLine(line); }
            catch (Exception e) when (e is SketchException or FormatException or JsonException or IndexOutOfRangeException)
            {
                throw new SketchException($"{Path.GetFileName(path)}({number}): {line.Trim()}: {e.Message}");
            }
        }

        return reader.m_levels;
    }

    void ReadLine(string line)
    {
        string text = line.Trim();
        if (text.Length == 0 || text[0] == '#') return;
        if (char.IsWhiteSpace(line[0]))
        {
            m_rows.Add([.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).SelectMany(ReadItems)]);
            return;
        }

        StackRows();
        int json = text.IndexOf('{');
        string[] words = (json < 0 ? text : text[..json]).Split(' ', StringSplitOptions.RemoveEmptyEntries);
        Obey(words, json < 0 ? null : text[json..]);
    }

    void Obey(string[] words, string? custom)
    {
        switch (words[0])
        {
            case "level":
                m_levels.Add(new LevelSketch(string.Join(' ', words[1..])));
                m_stage = 0;
                break;
            case "moves": Level.Data.MoveCount = int.Parse(words[1], CultureInfo.InvariantCulture); break;
            case "difficulty": Level.Data.Difficulty = Enum.Parse<LevelDifficulty>(words[1]); break;
            case "arena": Level.Data.Arena = Enum.Parse<LevelArena>(words[1]); break;
            case "background": Level.Data.BackgroundIndex = int.Parse(words[1], CultureInfo.InvariantCulture); break;
            case "quality": Level.Data.PhysicsQuality = Enum.Parse<LevelPhysicsQuality>(words[1]); break;
            case "held": Level.Data.StabilizeOnSpawn = true; break;
            case "table": PlaceTable(words[1..], custom); break;
            case "on": StartStack(Number(words[1]), words.Length > 2 ? Number(words[2]) : 0); break;
            case "place": PlaceAnything(words[1..], custom); break;
            case "stage":
                m_stage = Level.Data.Entities!.Count == 0
                    ? 1
                    : Level.Data.Entities.Max(static entity => Math.Max(entity!.Stage, 1)) + 1;
                break;
            case "fixed": m_stage = EntityData.FixedStage; break;
            case "end": break;
            default: throw new SketchException("there is no such line.");
        }
    }

    void PlaceTable(string[] words, string? custom)
    {
        string id = char.IsLetter(words[0][0]) ? FindId(words[0]) : "Table_Rect";
        float[] numbers = [.. words.Where(static word => !char.IsLetter(word[0])).Select(Number)];
        m_table = new Vector3(numbers[0], numbers[1], numbers.Length > 4 ? numbers[4] : 0);
        m_stack = m_table;
        m_tops.Clear();
        var data = custom != null ? (JsonObject)JsonNode.Parse(custom)! : [];
        if (numbers.Length > 2)
        {
            data["w"] = numbers[2];
            data["d"] = numbers.Length > 3 ? numbers[3] : TableDepth;
        }

        Place(id, m_table, 0, data);
    }

    /// <summary>On the present table, so far from its middle.</summary>
    void StartStack(float x, float z)
    {
        var middle = m_table + new Vector3(x, 0, z);
        if (middle.Z != m_stack.Z) m_tops.Clear();
        m_stack = middle;
    }

    void PlaceAnything(string[] words, string? custom)
    {
        float angle = words[^1][0] == '@' ? Number(words[^1][1..]) : 0;
        float[] numbers = [.. words[1..].Where(static word => word[0] != '@').Select(Number)];
        Place(FindId(words[0]), new Vector3(numbers[0], numbers[1], numbers.Length > 2 ? numbers[2] : 0), angle,
            custom != null ? (JsonObject)JsonNode.Parse(custom)! : []);
    }

    /// <summary>"Can", "Wood_4@90", "Can*3", "Can{"uid":"a"}", or dots for air.</summary>
    static IEnumerable<Item> ReadItems(string word)
    {
        if (word.All(static c => c == '.'))
            return [new Item(null, 0, null, Bounds.Around(default, new Vector3(word.Length * DotWidth, 0, 0)))];
        int json = word.IndexOf('{');
        string? custom = json < 0 ? null : word[json..];
        string[] parts = (json < 0 ? word : word[..json]).Split('*');
        string[] name = parts[0].Split('@');
        float angle = name.Length > 1 ? Number(name[1]) : 0;
        string id = FindId(name[0]);
        return Enumerable.Repeat(new Item(id, angle, custom, ToySizes.Of(id, angle)),
            parts.Length > 1 ? int.Parse(parts[1], CultureInfo.InvariantCulture) : 1);
    }

    static string FindId(string name) => ToySizes.FindId(name) ?? throw new SketchException($"there is no \"{name}\".");

    void StackRows()
    {
        for (int i = m_rows.Count - 1; i >= 0; i--) PlaceRow(m_rows[i]);
        m_rows.Clear();
    }

    void PlaceRow(List<Item> row)
    {
        float width = row.Sum(static item => item.Size.Size.X + Gap) - Gap, x = m_stack.X - width / 2;
        foreach (var item in row)
        {
            if (item.Id != null)
            {
                float bottom = FindSupport(x, x + item.Size.Size.X);
                m_tops.Add((x, x + item.Size.Size.X, bottom + item.Size.Size.Y));
                var place = new Vector3(x - item.Size.Min.X, bottom - item.Size.Min.Y, m_stack.Z);
                Place(item.Id, place, item.Angle, item.Custom != null ? (JsonObject)JsonNode.Parse(item.Custom)! : []);
            }

            x += item.Size.Size.X + Gap;
        }
    }

    /// <summary>The height of what already stands below a stretch of the table.</summary>
    float FindSupport(float from, float to)
    {
        float height = m_table.Y;
        foreach (var (left, right, top) in m_tops)
        {
            if (left < to - Gap && right > from + Gap) height = Math.Max(height, top);
        }

        return height;
    }

    void Place(string id, Vector3 place, float angle, JsonObject custom) => Level.Data.Entities!.Add(new EntityData
    {
        Id = id,
        Position = new Vector3(MathF.Round(place.X, 3), MathF.Round(place.Y, 3), MathF.Round(place.Z, 3)),
        Rotation = angle != 0 ? Angles.FromEuler(0, 0, angle) : null,
        Custom = custom.Count > 0 ? custom : null,
        Stage = m_stage,
    });

    static float Number(string word) => float.Parse(word, CultureInfo.InvariantCulture);
}
