/*
 * Blends gradients at the eight corners of the unit cell around a point into smooth noise, and
 * derives a flow from it. SampleOctaves adds up layers of SampleCurl2D, which takes differences
 * between three calls of Sample. All of it is pure calculation on constant tables, so it can run
 * on many threads at once, and equal input gives equal output.
 */
using System.Numerics;

namespace Foundation.ParticleEffects;

/// <summary>3D Perlin noise, and its curl, which is free of divergence.</summary>
public static class PerlinNoise3D
{
    /// <summary>The offset for finite differences. Much smaller ones would drown in rounding.</summary>
    const float Step = 1 / 128f;

    /// <summary>The standard permutation table of this noise.</summary>
    static readonly byte[] s_permutation =
    [
        151, 160, 137, 91, 90, 15, 131, 13, 201, 95, 96, 53, 194, 233, 7, 225,
        140, 36, 103, 30, 69, 142, 8, 99, 37, 240, 21, 10, 23, 190, 6, 148,
        247, 120, 234, 75, 0, 26, 197, 62, 94, 252, 219, 203, 117, 35, 11, 32,
        57, 177, 33, 88, 237, 149, 56, 87, 174, 20, 125, 136, 171, 168, 68, 175,
        74, 165, 71, 134, 139, 48, 27, 166, 77, 146, 158, 231, 83, 111, 229, 122,
        60, 211, 133, 230, 220, 105, 92, 41, 55, 46, 245, 40, 244, 102, 143, 54,
        65, 25, 63, 161, 1, 216, 80, 73, 209, 76, 132, 187, 208, 89, 18, 169,
        200, 196, 135, 130, 116, 188, 159, 86, 164, 100, 109, 198, 173, 186, 3, 64,
        52, 217, 226, 250, 124, 123, 5, 202, 38, 147, 118, 126, 255, 82, 85, 212,
        207, 206, 59, 227, 47, 16, 58, 17, 182, 189, 28, 42, 223, 183, 170, 213,
        119, 248, 152, 2, 44, 154, 163, 70, 221, 153, 101, 155, 167, 43, 172, 9,
        129, 22, 39, 253, 19, 98, 108, 110, 79, 113, 224, 232, 178, 185, 112, 104,
        218, 246, 97, 228, 251, 34, 242, 193, 238, 210, 144, 12, 191, 179, 162, 241,
        81, 51, 145, 235, 249, 14, 239, 107, 49, 192, 214, 31, 181, 199, 106, 157,
        184, 84, 204, 176, 115, 121, 50, 45, 127, 4, 150, 254, 138, 236, 205, 93,
        222, 114, 67, 29, 24, 72, 243, 141, 128, 195, 78, 66, 215, 61, 156, 180,
    ];

    /// <summary>The gradient directions: to the midpoints of a cube's edges, four of them twice.</summary>
    static readonly Vector3[] s_directions =
    [
        new(1, 1, 0), new(-1, 1, 0), new(1, -1, 0), new(-1, -1, 0), new(1, 0, 1), new(-1, 0, 1), new(1, 0, -1), new(-1, 0, -1),
        new(0, 1, 1), new(0, -1, 1), new(0, 1, -1), new(0, -1, -1), new(1, 1, 0), new(0, -1, 1), new(-1, 1, 0), new(0, -1, -1),
    ];

    /// <summary>From 0 to 1, and 0.5 at whole coordinates.</summary>
    public static float Sample(Vector3 position)
    {
        // Floors before the cast, which would round towards zero: -0.25 lies in cell -1 at 0.75,
        // not in cell 0. At a whole coordinate the offset is 0.
        var floor = new Vector3(MathF.Floor(position.X), MathF.Floor(position.Y), MathF.Floor(position.Z));
        var (x, y, z) = ((int)floor.X, (int)floor.Y, (int)floor.Z);
        var inside = position - floor;
        float fadeX = Fade(inside.X), fadeY = Fade(inside.Y);
        // The first steps of a chained lookup, shared by all corners. At x = 0 and y = 0, left is
        // 151 and right 160; adding 1 moves to the next y.
        int left = Permute(x) + y, right = Permute(x + 1) + y;
        return 0.5f + 0.5f * float.Lerp(Plane(0), Plane(1), Fade(inside.Z));

        float Plane(int k) => float.Lerp(
            float.Lerp(Corner(left, 0, 0, k), Corner(right, 1, 0, k), fadeX),
            float.Lerp(Corner(left + 1, 0, 1, k), Corner(right + 1, 1, 1, k), fadeX), fadeY);

        // The hash picks one of 16 directions, and its dot product with the offset from the corner
        // is 0 at the corner itself.
        float Corner(int column, int i, int j, int k) =>
            Vector3.Dot(s_directions[Permute(Permute(column) + z + k) & 15], inside - new Vector3(i, j, k));
    }

    /// <summary>The curl of the noise in the plane through the point.</summary>
    public static Vector2 SampleCurl2D(Vector3 position)
    {
        // Forward differences give the slope along y and the negative slope along x. Their
        // divergence cancels out, so the flow circles along lines of equal noise. Z stays fixed.
        float here = Sample(position);
        return new Vector2(Sample(position + Vector3.UnitY * Step) - here, here - Sample(position + Vector3.UnitX * Step)) / Step;
    }

    /// <summary>The mean of all layers, weighted by their strength.</summary>
    public static Vector2 SampleOctaves(Vector3 position, in ParticleNoiseSettingsBlittable settings)
    {
        var sum = Vector2.Zero;
        float amplitude = 1, total = 0, frequency = settings.Frequency;
        // With a multiplier of 0.5, damping makes this 0.25, so three layers weigh 1, 0.25 and
        // 0.0625, and the sum is divided by 1.3125.
        float fade = settings.Damping ? settings.OctaveMultiplier * settings.OctaveMultiplier : settings.OctaveMultiplier;
        for (int i = 0; i < settings.OctaveCount; i++)
        {
            sum += SampleCurl2D(position * frequency) * amplitude;
            total += amplitude;
            frequency *= settings.OctaveScale;
            amplitude *= fade;
        }

        // Without layers the total is 0, and the zero vector is returned undivided.
        return total > 0 ? sum / total : sum;
    }

    /// <summary>
    /// The mask wraps any integer into the table, negative ones too: -1 reads entry 255. The noise
    /// therefore repeats every 256 units.
    /// </summary>
    static int Permute(int i) => s_permutation[i & 255];

    /// <summary>
    /// Slope and curvature are 0 at both 0 and 1, so cells join without a crease that the curl
    /// would show. A quarter gives about 0.104, a half exactly 0.5.
    /// </summary>
    static float Fade(float t) => t * t * t * (t * (t * 6 - 15) + 10);
}
