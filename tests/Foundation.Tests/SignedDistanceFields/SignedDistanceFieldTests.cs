using System.Numerics;
using Foundation.SignedDistanceFields;

namespace Foundation.Tests.SignedDistanceFields;

public class SignedDistanceFieldTests
{
    const int Size = 24;

    [Fact]
    public void All_ways_find_the_same_distance_to_a_disc()
    {
        // A disc with a soft rim, one pixel wide.
        float[] disc = Picture(static (x, y) => Math.Clamp(7.5f - new Vector2(x - 12, y - 12).Length(), 0, 1));
        float diagonal = new Vector2(Size, Size).Length();

        var grid = Array.ConvertAll(disc, static v => v >= 0.5f ? Vector2.Zero : new Vector2(1000));
        SignedDistanceField.SpreadDistances(grid, Size);
        float[] lengths = new float[disc.Length];
        SignedDistanceField.Lengths(grid, lengths);

        float[] signed = new float[disc.Length], exact = new float[disc.Length];
        SignedDistanceField.ToSigned(disc, signed);
        SignedDistanceField.FindDistances(signed, Size, Size, 1, exact);

        var slopes = new Vector2[disc.Length];
        SignedDistanceField.Sobel(disc, Size, Size, [-1, 0, 1, -2, 0, 2, -1, 0, 1], [-1, -2, -1, 0, 0, 0, 1, 2, 1], slopes);
        var edges = new Vector3[disc.Length];
        SignedDistanceField.FindEdges(slopes.Select((s, i) => new Vector3(s, disc[i])).ToArray(), Size, Size, edges);
        float[] fine = new float[disc.Length];
        SignedDistanceField.FindDistancesToEdges(edges, Size, 1 / diagonal, fine);

        for (int i = 0; i < disc.Length; i++)
        {
            float distance = new Vector2(i % Size - 12, i / Size - 12).Length() - 7;
            if (distance > 0) Assert.Equal(distance, lengths[i] * diagonal, 1f);
            Assert.Equal(distance, (1 - exact[i] * 2) * diagonal, 1.3f);
            Assert.Equal(distance, (1 - fine[i] * 2) * diagonal, 1.3f);
        }
    }

    [Fact]
    public void Only_the_steepest_slope_across_an_edge_remains()
    {
        var slopes = Array.ConvertAll(Picture(static (x, _) => x switch { 5 or 7 => 1, 6 => 3, _ => 0 }), static v => new Vector2(v, 0));
        var thin = new Vector2[slopes.Length];
        SignedDistanceField.SuppressNonMaxima(slopes, Size, Size, thin);
        for (int i = 0; i < thin.Length; i++) Assert.Equal(i % Size == 6 ? 3 : 0, thin[i].X);
    }

    [Fact]
    public void Values_are_stretched_cleaned_and_blurred()
    {
        float[] values = [2, 4, float.NaN, 3];
        SignedDistanceField.Normalize(values);
        Assert.Equal([0, 1, float.NaN, 0.5f], values);
        float[] same = [5, 5];
        SignedDistanceField.Normalize(same);
        Assert.Equal([0, 0], same);

        float[] ends = [0.0005f, 0.5f, 0.9995f];
        SignedDistanceField.CleanEnds(ends);
        Assert.Equal([0, 0.5f, 1], ends);

        float[] blurred = new float[9];
        SignedDistanceField.Blur([1, 1, 1, 1, 1, 1, 1, 1, 1], 3, 1, [1, 1, 1, 1, 1, 1, 1, 1, 1], blurred);
        Assert.Equal([4, 6, 4, 6, 9, 6, 4, 6, 4], blurred);
    }

    static float[] Picture(Func<int, int, float> value) => [.. Enumerable.Range(0, Size * Size).Select(i => value(i % Size, i / Size))];
}
