using System.Numerics;
using Core.Gameplay;
using Engine.Drawing;
using Engine.Maths;

namespace Game.Tests.World.Machines;

public sealed class BlockerTests : EntityTest
{
    [Theory]
    [InlineData("""{"travel": {"x": 4}, "travelDur": 2}""", 1, 2)]
    [InlineData("""{"travel": {"x": 4}, "travelDur": 2}""", 3, 2)]                        // on the way back
    [InlineData("""{"travel": {"x": 4}, "travelDur": 2, "startPhase": 1}""", 1, 2)]
    [InlineData("""{"travel": {"x": 4}, "travelDur": 2, "startPhase": 0.5}""", 0.5, 3)]
    [InlineData("""{"travelDur": 2, "startPhase": 0.5}""", 1, 0)]                         // nowhere to go
    [InlineData("""{"travel": {"x": 4}, "travelDur": 0}""", 1, 0)]
    public void It_travels_to_and_fro(string custom, double seconds, float x)
    {
        var body = Place<Blocker>(custom).Owner.Find("Body")!;
        RunFrames(1, 1e-6);
        RunSteps(seconds);
        Assert.Equal(x, body.Position.X, 0.1f);
        Assert.Equal(0, body.Position.Y);
    }

    [Fact]
    public void It_spins_and_rides_along_with_its_stage()
    {
        var stage = new SceneObject("Stage");
        var body = Place<Blocker>("""{"rotSpeed": 90, "rotStartPhase": 0.25, "travel": {"y": 2}, "travelDur": 4}""",
            stage).Owner.Find("Body")!;
        RunFrames(1, 1e-6);
        Assert.Equal(90, body.EulerAngles.Z, 0.5f);
        stage.Position = new Vector3(10, 0, 0);
        RunSteps(1);
        Assert.Equal(0, Vector3.Distance(new Vector3(10, 0.5f, 0), body.Position), 0.1f);
        Assert.Equal(0, Angles.Difference(body.EulerAngles.Z, 180), 3f);
    }

    /// <summary>Its shadow would be a line across the whole ground.</summary>
    [Fact]
    public void What_machines_and_pinatas_hang_on_casts_no_shadow()
    {
        Entity[] hanging = [Place<Blocker>(), Place<Hammer>(), Place<WreckingBall>(), Place<Pinata>()];
        RunSteps(0.1);
        foreach (var entity in hanging)
        {
            var fromAbove = entity.Owner.GetAllBelow<MeshRenderer>().Where(static part => part.Bounds.Size.Y > 10);
            Assert.Equal(ShadowMode.Off, Assert.Single(fromAbove).Shadows);
        }
    }

    [Fact]
    public void A_blocker_that_does_nothing_needs_no_words() => Assert.Empty(Write(Place<Blocker>()));
}
