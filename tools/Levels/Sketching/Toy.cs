using System.Numerics;

namespace Levels;

/// <summary>A toy of a picture.</summary>
/// <param name="Size">In cells, as it is drawn.</param>
/// <param name="Turn">In degrees about x, y and z.</param>
readonly record struct Toy(string Id, Vector3 Size, Vector3 Turn = default)
{
    /// <summary>Of its middle.</summary>
    public Vector3 Place { get; init; }

    public float Bottom => Place.Y - Size.Y / 2;

    /// <summary>Only wedges have a left and a right; other toys turn about y in a ring alone.</summary>
    public Toy Mirrored => this with
    {
        Place = Place with { X = -Place.X },
        Turn = Turn with { Y = Id.StartsWith("Wedge", StringComparison.Ordinal) ? 180 - Turn.Y : -Turn.Y },
    };
}
