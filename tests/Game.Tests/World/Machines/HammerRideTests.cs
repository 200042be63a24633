using System.Numerics;
using Core.Gameplay;

namespace Game.Tests.World.Machines;

public sealed class HammerRideTests : AttemptTest
{
    [Theory]
    [InlineData(0.7f, 0.3f, 1.6)]
    [InlineData(0.7f, -0.4f, 0.8)]
    public void A_toy_that_lands_on_the_head_slides_off(float x, float z, double seconds)
    {
        Play("""
            {"Id": "Table_Rect", "Position": {"x": 0, "y": 2, "z": 0}}, {"Id": "Box_1", "Position": {"x": 0, "y": 2.5, "z": 0}},
            {"Id": "Box_1", "Position": {"x": 2, "y": 2.5, "z": 0}}, {"Id": "Hammer", "Position": {"x": 0, "y": 9.5, "z": -2.6},
              "Custom": {"cycleDur": 3.2, "rodLength": 9, "hammer1Scale": 0.9}}
            """);
        RunSeconds(seconds);
        var hammer = Scenes.FindComponent<Hammer>()!.Owner.Find("Body")!;
        var toy = Toys[0].Body!;
        (toy.Position, toy.Rotation) = (hammer.ToWorld(new Vector3(x, -3.35f, z)), hammer.Rotation);
        toy.WakeUp();
        RunSeconds(4);
        Assert.True(toy == null || toy.Position.Y < 3, $"it still rides at {toy!.Position}");
    }
}
