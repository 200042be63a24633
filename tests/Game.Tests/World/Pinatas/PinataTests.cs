using System.Numerics;
using Core.Gameplay;

namespace Game.Tests.World.Pinatas;

public sealed class PinataTests : AttemptTest
{
    [Fact]
    public void Each_ball_bursts_a_part_and_the_last_two_go_with_a_blast()
    {
        Play("""
            {"Id": "Pinata", "Position": {"x": 0, "y": 12, "z": 0}},
            {"Id": "Table_Rect", "Position": {"x": 0, "y": 7, "z": 0}},
            {"Id": "Tnt_2", "Position": {"x": 0, "y": 8, "z": 0}}
            """, moves: 9);
        var pinata = Scenes.FindComponents<Pinata>().Single(static found => found.Owner.Scene!.Name == "Gameplay");
        var tnt = Toys.Single(static toy => toy is Tnt);
        var rest = pinata.Owner.Find("Body")!.Position;
        int parts = CountParts(pinata);
        for (int hit = 1; hit < parts; hit++)
        {
            Assert.False(pinata.Completed);
            Shoot(pinata);
            if (hit == parts - 1) break;
            Assert.Equal(parts - hit, CountParts(pinata));
            Assert.InRange(WaitForRest(pinata, rest), 0, 8);
        }

        Assert.True(pinata.Completed);
        RunSeconds(0.3);
        Assert.True(tnt == null || tnt.Completed, "The TNT beside the pinata should have gone off.");
        RunSeconds(3);
        Assert.True(pinata == null);
    }

    static int CountParts(Pinata pinata) =>
        pinata.Owner.Find("Body/Size")!.Children.ToArray().Count(static part => part.Name != "Shape" && part != null);

    /// <summary>Shoots a ball straight at the pinata.</summary>
    static void Shoot(Pinata pinata)
    {
        var cannon = BallController.Instance!;
        cannon.ResetEverything();
        RunSeconds(0.5);
        var ball = cannon.LoadedBallRb!;
        Assert.True(cannon.LaunchCurrentBall(pinata.Owner.Find("Body")!.Position));
        ball.Owner.Position = pinata.Owner.Find("Body")!.Position - new Vector3(0, 0, 4);
        ball.Velocity = new Vector3(0, 0, 60);
        RunSeconds(0.2);
    }

    /// <summary>Seconds until the body hangs still where it was.</summary>
    static double WaitForRest(Pinata pinata, Vector3 rest)
    {
        var body = pinata.Owner.Find("Body")!;
        for (double seconds = 0; seconds < 20; seconds += 0.5)
        {
            var before = body.Position;
            RunSeconds(0.5);
            if (Vector3.Distance(before, body.Position) < 0.4f && Vector3.Distance(rest, body.Position) < 0.8f) return seconds;
        }

        return double.PositiveInfinity;
    }
}
