using System.Numerics;
using System.Text.Json.Nodes;
using Core.Gameplay;
using Engine.Maths;

namespace Levels;

/// <summary>Puts the pictures, machines and ropes of one stage together. Heights count from the top of its lowest table.</summary>
sealed class StageSketch
{
    public static readonly string[] LayerOptions = ["x", "y", "z", "deep", "ring", "mirror"];

    /// <summary>The greatest distance at which a rope's end is tied to a toy.</summary>
    const float KnotReach = 0.45f;

    /// <summary>Keeps the inner corners of a ring's toys apart.</summary>
    const float RingPlay = 0.02f;

    readonly List<Toy> m_toys = [];
    readonly List<TableSketch> m_tables = [];
    readonly List<EntityData> m_others = [];
    readonly List<(Vector3 From, Vector3 To)> m_ropes = [];

    /// <summary>The offset from the columns of the last picture with a table to the level's x.</summary>
    float? m_shift;

    public void AddPicture(Picture picture, Words layer)
    {
        var (firstToy, firstTable) = (m_toys.Count, m_tables.Count);
        var middle = new Vector3(layer.Number("x"), layer.Number("y"), layer.Number("z"));
        if (layer.Has("ring")) AddRing(picture, middle, (int)layer.Number("ring"));
        else AddFlat(picture, middle, (int)layer.Number("deep", 1), isCentred: picture.Tables.Count > 0 || layer.Has("x"));
        if (!layer.Has("mirror")) return;
        m_toys.AddRange(m_toys[firstToy..].Select(static toy => toy.Mirrored));
        m_tables.AddRange(m_tables[firstTable..].Select(static table => table.Mirrored));
    }

    public void Place(string id, Vector3 place, JsonObject? custom) =>
        m_others.Add(new EntityData { Id = id, Position = place, Custom = custom });

    public void AddRope(Vector3 from, Vector3 to) => m_ropes.Add((from, to));

    /// <param name="name">The level's name, for warnings.</param>
    /// <param name="number">The stage's number in the document.</param>
    public List<EntityData> Build(string name, int number)
    {
        if (m_tables.Count == 0) throw new SketchException("the stage that ends here has no table.");
        foreach (var toy in m_toys.Where(toy => !IsCarried(toy)))
            Console.Error.WriteLine($"{name}: nothing carries the {toy.Id} at {toy.Place}.");
        var toys = m_toys.ConvertAll(static toy => new EntityData
        {
            Id = toy.Id,
            Position = toy.Place,
            Rotation = toy.Turn != default ? Angles.FromEuler(toy.Turn.X, toy.Turn.Y, toy.Turn.Z) : null,
        });
        var lowest = m_toys.FindAll(toy => !m_toys.Exists(other => other.Carries(toy)));
        var tables = m_tables.ConvertAll(table => table.ToEntity(lowest));
        if (TableGap.FindWedge(tables, m_toys) is { } gap)
            throw new SketchException($"{name}: a toy can wedge between two tables that are {gap:0.0#} apart.");
        List<EntityData> all = [.. tables, .. toys, .. m_others, .. m_ropes.Select(rope => Tie(rope, toys, number))];
        foreach (var entity in all)
        {
            var place = entity.Position + Vector3.UnitY * m_tables[0].StandingHeight;
            (entity.Position, entity.Stage) = (Vector3.Round(place * 1000) / 1000 + Vector3.Zero, number);
        }

        return all;
    }

    void AddFlat(Picture picture, Vector3 middle, int deep, bool isCentred)
    {
        float centring = middle.X - (picture.Left + picture.Right) / 2;
        var shift = middle with { X = isCentred ? centring : m_shift ?? centring };
        if (picture.Tables.Count > 0) m_shift = shift.X;
        m_tables.AddRange(picture.Tables.Select(table => table with { Place = table.Place + shift }));
        foreach (var toy in picture.Toys)
        {
            int copies = Math.Max(deep / (int)toy.Size.Z, 1);
            for (int i = 0; i < copies; i++)
                m_toys.Add(toy with { Place = toy.Place + shift + Vector3.UnitZ * toy.Size.Z * (i - (copies - 1) / 2f) });
        }
    }

    /// <summary>The picture is repeated until it goes round, beginning at the front.</summary>
    void AddRing(Picture picture, Vector3 middle, int cells)
    {
        float radius = 0.5f / MathF.Tan(MathF.PI / cells) + 0.5f + RingPlay;
        float first = picture.Toys.Min(static toy => toy.Place.X);
        int period = (int)(picture.Toys.Max(static toy => toy.Place.X) - first) + 1;
        if (cells % period != 0) throw new SketchException($"a picture of {period} cells doesn't go round a ring of {cells}.");
        m_tables.AddRange(picture.Tables
            .Select(table => table with { Place = middle, Width = MathF.Max(table.Width, 2 * radius + 1) }));
        foreach (var toy in picture.Toys)
        {
            for (int start = 0; start < cells; start += period)
            {
                float angle = MathF.Tau * (start + toy.Place.X - first) / cells;
                var place = middle + new Vector3(radius * MathF.Sin(angle), toy.Place.Y, -radius * MathF.Cos(angle));
                m_toys.Add(toy with { Place = place, Turn = toy.Turn - Vector3.UnitY * angle * Angles.ToDegrees });
            }
        }
    }

    /// <summary>
    /// A toy that is only wedged between its neighbours doesn't count: friction would hold it, but it would seem to float.
    /// </summary>
    bool IsCarried(Toy toy) => toy.Id.StartsWith("Wormhole", StringComparison.Ordinal)
        || m_toys.Exists(other => other.Carries(toy))
        || m_tables.Exists(table => table.Carries(toy))
        || m_ropes.Exists(rope => Reaches(rope.From, toy) || Reaches(rope.To, toy));

    static bool Reaches(Vector3 knot, Toy toy) => Bounds.Around(toy.Place, toy.Size).Grow(KnotReach).Contains(knot);

    /// <summary>An end without a toy hangs from a balloon.</summary>
    EntityData Tie((Vector3 From, Vector3 To) rope, List<EntityData> toys, int stage)
    {
        var custom = new JsonObject();
        foreach (var (end, point) in new[] { ("a", rope.From), ("b", rope.To) })
        {
            custom[end] = (point - rope.From).ToJson();
            int index = m_toys.FindIndex(toy => Reaches(point, toy));
            if (index < 0) continue;
            string id = $"{stage}{index:000}";
            toys[index].Custom = new JsonObject { ["uid"] = id };
            custom[end + "Id"] = id;
            custom[end + "Off"] = (point - m_toys[index].Place).ToJson();
        }

        return new EntityData { Id = "TwoEndRope", Position = rope.From, Custom = custom };
    }
}
