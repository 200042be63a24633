using Core.Gameplay;
using Engine.Maths;

namespace Game.Tests.World.Machines;

public sealed class HammerTests : EntityTest
{
    [Theory]
    [InlineData("{}", 0, 60)]                                        // the authored swing
    [InlineData("{}", 1.75, -60)]
    [InlineData("{}", 3.5, 60)]
    [InlineData("""{"startPhase": 0.5}""", 0, -60)]
    [InlineData("""{"startPhase": 7}""", 0, 60)]
    [InlineData("""{"cycleDur": 0, "startPhase": 0.5}""", 2, -60)]   // stands still
    [InlineData("""{"curve": [0, 0.5], "cycleDur": 2}""", 0.5, 45)]  // a swing of the level's own
    [InlineData("""{"curve": [0.25, "x", 0.25], "cycleDur": 2}""", 1, 0)]
    [InlineData("""{"cycleDur": 1e-9}""", 1, null)]                  // whatever it does, it stays a hammer
    public void It_swings_as_the_level_wants(string custom, double seconds, int? degrees)
    {
        var hammer = Place<Hammer>(custom);
        RunFrames(1, 1e-6);
        RunSteps(seconds);
        float angle = hammer.Owner.Find("Body")!.EulerAngles.Z;
        if (degrees is { } expected) Assert.Equal(0, Angles.Difference(angle, expected), 4f);
        else Assert.InRange(angle, 0, 360);
    }

    [Fact]
    public void It_stands_still_while_the_stages_move()
    {
        var body = Place<Hammer>().Owner.Find("Body")!;
        RunFrames(10);
        Level.MotionHeld = true;
        RunFrames(2);
        var held = body.Rotation;
        RunFrames(30);
        Assert.Equal(held, body.Rotation);
        Level.MotionHeld = false;
        RunFrames(30);
        Assert.NotEqual(held, body.Rotation);
    }

    [Fact]
    public void Only_what_is_unusual_is_written_beside_the_swing()
    {
        var data = Write(Place<Hammer>("""{"rodLength": 7}"""));
        Assert.Equal(["cycleDur", "rodLength", "twoHeads", "curve"], data.Select(static pair => pair.Key));
        Assert.Equal(64, data["curve"]!.AsArray().Count);
    }
}
