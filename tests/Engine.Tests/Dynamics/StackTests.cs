using System.Numerics;
using Engine.Dynamics;
using Engine.Objects;

namespace Engine.Tests.Dynamics;

/// <summary>Toys stand exactly where the level puts them, until somebody shoots.</summary>
public sealed class StackTests : PhysicsTest
{
    [Theory]
    [InlineData("wall of 36 boxes")]
    [InlineData("column of 8 boxes")]
    [InlineData("pyramid of cans")]
    public void A_stack_stands_still_for_a_minute_and_sleeps(string kind)
    {
        Floor();
        var toys = Build(kind);
        var places = toys.ConvertAll(toy => toy.Owner.Position);
        RunSeconds(60);
        for (int i = 0; i < toys.Count; i++)
        {
            AssertNear(places[i], toys[i].Owner.Position, 0.005f);
            Assert.True(toys[i].IsSleeping);
        }
    }

    [Fact]
    public void A_fallen_toy_rests_exactly_on_the_floor()
    {
        Floor();
        var box = Box(new Vector3(0, 2, 0));
        var ball = Ball(new Vector3(3, 2, 0));
        RunSeconds(3);
        Assert.Equal(0.5f, box.Owner.Position.Y, 0.002f);
        Assert.Equal(0.5f, ball.Owner.Position.Y, 0.002f);
    }

    [Fact]
    public void A_touch_wakes_the_whole_stack()
    {
        Floor();
        var toys = Build("column of 8 boxes");
        RunSeconds(2);
        Assert.All(toys, toy => Assert.True(toy.IsSleeping));
        toys[0].AddForce(new Vector3(0.1f, 0, 0), ForceMode.Impulse);
        RunFrames(2);
        Assert.All(toys, toy => Assert.False(toy.IsSleeping));
    }

    [Fact]
    public void A_wall_falls_the_same_way_whatever_was_built_before()
    {
        Floor();
        var first = KnockDown();
        Box(new Vector3(0, 50, 0)).Owner.DestroyNow();
        Assert.Equal(first, KnockDown());

        static List<Vector3> KnockDown()
        {
            var toys = Build("wall of 36 boxes");
            toys.Add(Ball(new Vector3(2.6f, 3.2f, -4)));
            toys[^1].Velocity = new Vector3(0, 0, 60);
            RunSeconds(2);
            var places = toys.ConvertAll(toy => toy.Owner.Position);
            toys.ForEach(toy => toy.Owner.DestroyNow());
            RunFrames(1);
            return places;
        }
    }

    [Fact]
    public void A_stage_slides_away_with_its_sleeping_stack_and_leaves_others_alone()
    {
        var stage = new SceneObject("stage") { LocalEulerAngles = new Vector3(0, 33, 0) };
        var table = new SceneObject("table", stage) { LocalPosition = new Vector3(0, -0.5f, 0) };
        table.Add<BoxCollider>().Size = new Vector3(3, 1, 3);
        var toys = Build("column of 8 boxes", stage);
        RunSeconds(2);
        var places = toys.ConvertAll(toy => toy.Owner.LocalPosition);
        for (int i = 0; i < 60; i++)
        {
            stage.LocalPosition += new Vector3(0.2f, 0.05f, 0);
            RunFrames(1);
            Assert.All(toys, toy => Assert.True(toy.IsSleeping));
        }

        for (int i = 0; i < toys.Count; i++) AssertNear(places[i], toys[i].Owner.LocalPosition, 1e-3f);

        // The table alone is pulled away: the stack must fall.
        table.LocalPosition = new Vector3(0, -9, 0);
        RunSeconds(0.5f);
        Assert.All(toys, toy => Assert.True(toy.Velocity.Y < -5));
    }

    static List<Rigidbody> Build(string kind, SceneObject? parent = null)
    {
        var toys = new List<Rigidbody>();
        switch (kind)
        {
            case "wall of 36 boxes":
                for (int i = 0; i < 36; i++) toys.Add(Box(new Vector3(i % 6, 0.5f + i / 6, 0)));
                break;
            case "column of 8 boxes":
                for (int i = 0; i < 8; i++) toys.Add(Box(new Vector3(0, 0.5f + i, 0), parent: parent));
                break;
            default:
                for (int row = 0; row < 4; row++)
                {
                    for (int i = 0; i < 4 - row; i++) toys.Add(Can(new Vector3(i + row / 2f, 0.5f + row, 0)));
                }

                break;
        }

        return toys;
    }
}
