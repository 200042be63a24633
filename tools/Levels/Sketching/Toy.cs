using System.Numerics;

namespace Levels;

/// <summary>A toy of a picture.</summary>
/// <param name="Size">In cells, as it is drawn.</param>
/// <param name="Turn">In degrees about x, y and z.</param>
readonly record struct Toy(string Id, Vector3 Size, Vector3 Turn = default)
{
    /// <summary>The position of its centre.</summary>
    public Vector3 Place { get; init; }

    bool IsWedge => Id.StartsWith("Wedge", StringComparison.Ordinal);

    bool HasFlatTop => !IsWedge && !Id.StartsWith("Roof", StringComparison.Ordinal);

    /// <summary>Only wedges have a left and a right; other toys are rotated about y only in a ring.</summary>
    public Toy Mirrored => this with
    {
        Place = Place with { X = -Place.X },
        Turn = Turn with { Y = IsWedge ? 180 - Turn.Y : -Turn.Y },
    };

    public bool StandsAt(float height) => MathF.Abs(Place.Y - Size.Y / 2 - height) < 0.01f;

    public bool Carries(Toy other) => HasFlatTop && other.StandsAt(Place.Y + Size.Y / 2)
        && MathF.Abs(other.Place.X - Place.X) < (Size.X + other.Size.X) / 2
        && MathF.Abs(other.Place.Z - Place.Z) < (Size.Z + other.Size.Z) / 2;
}
