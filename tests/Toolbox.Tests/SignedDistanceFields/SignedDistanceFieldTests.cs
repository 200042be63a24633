using System.Numerics;
using Foundation.SignedDistanceFields;

namespace Toolbox.Tests.SignedDistanceFields;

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
        new SDF_8SSEDTJob(grid, Size).Execute();
        float[] lengths = new float[disc.Length];
        new SDF_EuclideanPassJob(grid, lengths).Run(disc.Length);

        float[] signed = new float[disc.Length], exact = new float[disc.Length];
        new SDF_StepJob(disc, signed).Run(disc.Length);
        new SDF_BruteJob(signed, Size, Size, 1, exact).Run(disc.Length);

        var slopes = new Vector2[disc.Length];
        new SDF_SobelJob(disc, [-1, -2, -1, 0, 0, 0, 1, 2, 1], [-1, 0, 1, -2, 0, 2, -1, 0, 1], Size, Size, slopes).Run(disc.Length);
        var edges = new Vector3[disc.Length];
        new SDF_EdgePositionJob([.. slopes.Select((s, i) => new Vector3(s, disc[i]))], Size, Size, edges).Run(disc.Length);
        float[] fine = new float[disc.Length];
        new SDF_SDFFromSobelJob(edges, Size, Size, 1 / diagonal, fine).Run(disc.Length);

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
        var slopes =
            Array.ConvertAll(Picture(static (x, _) => x switch { 5 or 7 => 1, 6 => 3, _ => 0 }), static v => new Vector2(v, 0));
        var thin = new Vector2[slopes.Length];
        new SDF_NonMaxSuppressJob(slopes, Size, Size, thin).Run(slopes.Length);
        for (int i = 0; i < thin.Length; i++) Assert.Equal(i % Size == 6 ? 3 : 0, thin[i].X);
    }

    [Fact]
    public void Values_are_stretched_cleaned_and_blurred()
    {
        float[] values = [2, 4, float.NaN, 3];
        new SDF_NormalizeJob(values).Execute();
        Assert.Equal([0, 1, float.NaN, 0.5f], values);
        float[] same = [5, 5];
        new SDF_NormalizeJob(same).Execute();
        Assert.Equal([0, 0], same);

        float[] ends = [0.0005f, 0.5f, 0.9995f];
        new SDF_FixTopBottomNoiseJob(ends).Run(ends.Length);
        Assert.Equal([0, 0.5f, 1], ends);

        float[] blurred = new float[9];
        float[] ones = [1, 1, 1, 1, 1, 1, 1, 1, 1];
        new SDF_BlurJob(ones, 3, 3, 1, ones, blurred).Run(9);
        Assert.Equal([4, 6, 4, 6, 9, 6, 4, 6, 4], blurred);
    }

    static float[] Picture(Func<int, int, float> value) =>
        [.. Enumerable.Range(0, Size * Size).Select(i => value(i % Size, i / Size))];
}
