using System.Numerics;

namespace Foundation.SignedDistanceFields;

/// <summary>
/// Walks from each pixel along the slope to where the value is 0.5. Pixels come as slope and value, and leave as the edge's
/// place, finer than a pixel, and the value that they had.
/// </summary>
public readonly record struct SDF_EdgePositionJob(Vector3[] Source, int Width, int Height, Vector3[] Destination) : IPixelJob
{
    /// <summary>Where there is no edge nearby.</summary>
    const float Nowhere = 100_000;

    public void Execute(int index)
    {
        var place = new Vector2(index % Width, index / Width);
        float value = Source[index].Z;
        for (int step = 0; step < 4; step++)
        {
            var sample = Sample(place);
            var slope = new Vector2(sample.X, sample.Y);
            if (slope.LengthSquared() < 0.00005f)
            {
                (place, value) = (new Vector2(Nowhere), sample.Z);
                break;
            }

            place += Vector2.Normalize(slope) * ((0.5f - sample.Z) * 4);
        }

        Destination[index] = new Vector3(place, value);
    }

    /// <summary>Between four pixels. The picture repeats beyond its border.</summary>
    Vector3 Sample(Vector2 place)
    {
        var corner = new Vector2(MathF.Floor(place.X), MathF.Floor(place.Y));
        var part = place - corner;
        int left = Wrap((int)corner.X, Width), right = (left + 1) % Width;
        int row = Wrap((int)corner.Y, Height) * Width, next = (row + Width) % (Width * Height);
        return Vector3.Lerp(
            Vector3.Lerp(Source[row + left], Source[row + right], part.X),
            Vector3.Lerp(Source[next + left], Source[next + right], part.X),
            part.Y);
    }

    static int Wrap(int value, int length) => (value % length + length) % length;
}
