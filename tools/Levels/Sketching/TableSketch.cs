using System.Numerics;
using System.Text.Json.Nodes;
using Core.Gameplay;

namespace Levels;

/// <summary>
/// A table of a picture. It is exactly as wide as its toys and a little less deep, so that what is hit falls off.
/// </summary>
/// <param name="Place">The centre of its top.</param>
sealed record TableSketch(Vector3 Place, float Width, Words Words)
{
    public static readonly string[] Options = ["round", "wagon", "boat", "depth", "slide", "lift", "spin"];

    /// <summary>What the table's depth adds to that of its toys, which stick out a little in front and behind.</summary>
    const float SpareDepth = -0.3f;

    /// <summary>Toys in a ring reach over a tighter edge with their corners.</summary>
    const float SpareRoundWidth = 0.3f;

    const float LeastVehicleDepth = 2;
    const float DefaultSpeed = 1.5f;

    /// <summary>-1 in a mirror image, which moves the other way.</summary>
    float Side { get; init; } = 1;

    public float Left => Place.X - Width / 2;

    public float Right => Place.X + Width / 2;

    /// <summary>How high its top stands above the ground if it is the lowest table.</summary>
    public float StandingHeight => Words.Has("wagon") ? 3 : Words.Has("boat") ? 1.5f : 2.2f;

    public TableSketch Mirrored => this with { Place = Place with { X = -Place.X }, Side = -Side };

    public bool Carries(Toy toy) => toy.StandsAt(Place.Y) && toy.Place.X >= Left && toy.Place.X <= Right;

    public EntityData ToEntity(IEnumerable<Toy> toys)
    {
        string id = Words.Has("wagon") ? "Wagon" : Words.Has("boat") ? "Boat" : Words.Has("round") ? "Table_Round"
            : Words.Has("spin") ? "Table_Turning" : Words.Has("slide") ? "Table_Sliding" : "Table_Rect";
        float width = Words.Has("round") ? Width + SpareRoundWidth : Width;
        var (z, depth) = Words.Has("round") ? (Place.Z, width) : FitDepth(toys);
        if (id is "Wagon" or "Boat") depth = MathF.Max(depth, LeastVehicleDepth);
        var custom = new JsonObject
        {
            ["w"] = MathF.Round(width, 2),
            ["d"] = MathF.Round(Words.Number("depth", depth), 2),
        };
        AddMotion(custom);
        return new EntityData { Id = id, Position = Place with { Z = z }, Custom = custom };
    }

    (float Z, float Depth) FitDepth(IEnumerable<Toy> toys)
    {
        var load = toys.Where(Carries).ToList();
        if (load.Count == 0) return (Place.Z, 1);
        float front = load.Min(static toy => toy.Place.Z - toy.Size.Z / 2);
        float back = load.Max(static toy => toy.Place.Z + toy.Size.Z / 2);
        return ((front + back) / 2, back - front + SpareDepth);
    }

    void AddMotion(JsonObject custom)
    {
        if (Words.Has("slide"))
        {
            float reach = Side * Words.Number("slide");
            custom["moveX"] = Way(-reach, reach, Words.Number("slide", DefaultSpeed, 1));
        }

        if (Words.Has("lift")) custom["moveY"] = Way(0, Words.Number("lift"), Words.Number("lift", DefaultSpeed, 1));
        if (!Words.Has("spin")) return;
        custom["rotate"] = true;
        custom["rotSpeed"] = Side * Words.Number("spin");
        custom["rotAxis"] = Vector3.UnitY.ToJson();
    }

    static JsonObject Way(float from, float to, float speed) =>
        new() { ["min"] = MathF.Min(from, to), ["max"] = MathF.Max(from, to), ["speed"] = speed, ["dir"] = MathF.Sign(to - from) };
}
