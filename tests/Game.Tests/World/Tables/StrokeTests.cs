using Core.Gameplay;

namespace Game.Tests.World.Tables;

public sealed class StrokeTests
{
    const float Step = 1 / 72f;

    [Theory]
    [InlineData(-1, 1, 0)]
    [InlineData(1, 3, 1)]
    [InlineData(-3, -1, -1)]
    public void A_way_that_leaves_the_middle_out_begins_at_its_nearer_end(float min, float max, float start) =>
        Assert.Equal(start, new Stroke(new Oscillation { Min = min, Max = max }).Value);

    [Theory]
    [InlineData(0.5f)]
    [InlineData(0)]
    public void A_platform_goes_from_end_to_end_and_never_beyond(float easeTime)
    {
        var way = new Oscillation { Enabled = true, Min = -1, Max = 2, Speed = 1.5f };
        var stroke = new Stroke(way);
        var (least, most, fastest) = (0f, 0f, 0f);
        for (int i = 0; i < 72 * 12; i++)
        {
            float before = stroke.Value, now = stroke.Move(way, easeTime, 1, Step);
            (least, most, fastest) =
                (MathF.Min(least, now), MathF.Max(most, now), MathF.Max(fastest, MathF.Abs(now - before) / Step));
        }

        Assert.Equal((-1, 2), (least, most));
        Assert.Equal(1.5f, fastest, 0.01f);
    }

    [Fact]
    public void Eased_turns_never_change_the_speed_at_once()
    {
        var way = new Oscillation { Enabled = true, Min = 0, Max = 1, Speed = 1 };
        var stroke = new Stroke(way);
        float speed = 0;
        for (int i = 0; i < 72 * 5; i++)
        {
            float before = stroke.Value;
            float next = (stroke.Move(way, 0.5f, 1, Step) - before) / Step;
            Assert.Equal(speed, next, 0.15f);
            speed = next;
        }
    }
}
