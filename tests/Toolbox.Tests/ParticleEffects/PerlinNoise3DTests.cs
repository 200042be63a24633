/*
 * Compares the noise with known values and checks that its curl field behaves like a flow without
 * sources or drains.
 */
using System.Numerics;
using Foundation.ParticleEffects;

namespace Toolbox.Tests.ParticleEffects;

public class PerlinNoise3DTests
{
    /// <summary>
    /// The rows give noise around 0, which Sample moves to a range around 0.5: 0.13692 becomes
    /// 0.56846. At whole coordinates the noise is 0, for negative ones too.
    /// </summary>
    [Theory]
    [InlineData(3.14f, 42, 7, 0.13692f)] // as everywhere else
    [InlineData(-2, 5, 260, 0)]
    public void Noise_is_the_same_for_the_same_place(float x, float y, float z, float expected) =>
        Assert.Equal(0.5f + 0.5f * expected, PerlinNoise3D.Sample(new Vector3(x, y, z)), 1e-4f);

    [Fact]
    public void As_much_flows_out_of_a_place_as_into_it()
    {
        const float Step = 0.05f;
        float strongest = 0;
        for (int i = 0; i < 200; i++)
        {
            var place = new Vector3(i * 0.37f, i * 0.61f, i * 3.3f);
            var right = PerlinNoise3D.SampleCurl2D(place + new Vector3(Step, 0, 0)) - PerlinNoise3D.SampleCurl2D(
                place - new Vector3(Step, 0, 0));
            var up = PerlinNoise3D.SampleCurl2D(place + new Vector3(0, Step, 0)) - PerlinNoise3D.SampleCurl2D(
                place - new Vector3(0, Step, 0));
            // Differences over 2 * 0.05 approximate the divergence, hence the wide tolerance.
            Assert.Equal(0, (right.X + up.Y) / (2 * Step), 0.35f);
            strongest = MathF.Max(strongest, PerlinNoise3D.SampleCurl2D(place).Length());
        }

        // A field of zeros would pass the check above, so some place has to show a real flow.
        Assert.InRange(strongest, 0.5f, 4);
    }
}
