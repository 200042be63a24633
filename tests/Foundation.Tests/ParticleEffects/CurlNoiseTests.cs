using System.Numerics;
using Foundation.ParticleEffects;

namespace Foundation.Tests.ParticleEffects;

public class CurlNoiseTests
{
    [Fact]
    public void As_much_flows_out_of_a_place_as_into_it()
    {
        const float Step = 0.05f;
        float strongest = 0;
        for (int i = 0; i < 200; i++)
        {
            var place = new Vector2(i * 0.37f, i * 0.61f);
            var right = CurlNoise.Sample(place + new Vector2(Step, 0)) - CurlNoise.Sample(place - new Vector2(Step, 0));
            var up = CurlNoise.Sample(place + new Vector2(0, Step)) - CurlNoise.Sample(place - new Vector2(0, Step));
            Assert.Equal(0, (right.X + up.Y) / (2 * Step), 0.35f);
            strongest = MathF.Max(strongest, CurlNoise.Sample(place).Length());
        }

        Assert.InRange(strongest, 0.5f, 4);
    }
}
