using System.Numerics;
using System.Text.Json.Nodes;
using Core.Gameplay;

namespace Game.Tests.World.Ropes;

public sealed class TwoEndRopeTests : AttemptTest
{
    [Fact]
    public void Its_ends_follow_what_the_level_ties_them_to()
    {
        Play("""
            {"Id": "Table_Rect", "Position": {"x": 0, "y": 3, "z": 0}},
            {"Id": "TwoEndRope", "Position": {"x": 0, "y": 6, "z": 0}, "Custom": {"aId": "left", "aOff": {"y": 1},
              "bId": "nope", "extraLen": 1}},
            {"Id": "Box_2", "Position": {"x": -2, "y": 4, "z": 0}, "Custom": {"uid": "left"}}
            """);
        Assert.Contains("No entity with instance id 'nope' for end B", Assert.Single(TakeProblems()));
        var rope = Find<TwoEndRope>().Owner.GetBelow<Rope>()!;
        var box = Toys[0];
        Assert.Equal(0, Vector3.Distance(box.Owner.Position + Vector3.UnitY, rope.AttachPointWorld(0)), 0.001f);
        Assert.Equal(new Vector3(3, 6, 0), rope.AttachPointWorld(1));
        box.Body!.Velocity = new Vector3(-8, 10, 0);
        RunSeconds(0.3);
        Assert.Equal(
            0, Vector3.Distance(box.Owner.ToWorld(Vector3.UnitY), rope.GetEndSegment(0)!.Owner.ToWorld(Vector3.UnitY)), 0.1f);
    }

    /// <summary>The rope is heavier than they are, and has no weight while they stand.</summary>
    [Fact]
    public void Toys_that_are_tied_together_fall_as_fast_as_others()
    {
        Play("""
            {"Id": "TwoEndRope", "Position": {"x": 0, "y": 40, "z": 0}, "Custom": {"aId": "left", "bId": "right"}},
            {"Id": "Box_1", "Position": {"x": -3, "y": 40, "z": 0}, "Custom": {"uid": "left"}},
            {"Id": "Box_1", "Position": {"x": 3, "y": 40, "z": 0}, "Custom": {"uid": "right"}},
            {"Id": "Box_1", "Position": {"x": 9, "y": 40, "z": 0}}
            """);
        while (Toys[2].Owner.Position.Y > 20) RunFrames(1);
        Assert.All(Toys, static toy => Assert.InRange(toy.Owner.Position.Y, 15, 35));
    }

    [Fact]
    public void A_rope_that_lies_on_a_table_holds_no_toy_in_the_air()
    {
        Play("""
            {"Id": "Table_Rect", "Position": {"x": 0, "y": 8, "z": 0}, "Custom": {"w": 5}},
            {"Id": "Table_Rect", "Position": {"x": 3.4, "y": 8, "z": 0}, "Custom": {"w": 1}},
            {"Id": "Box_1", "Position": {"x": -0.8, "y": 8.5, "z": 0}, "Custom": {"uid": "left"}},
            {"Id": "Stone_1", "Position": {"x": 3.4, "y": 8.5, "z": 0}, "Custom": {"uid": "right"}},
            {"Id": "TwoEndRope", "Position": {"x": 0, "y": 8.5, "z": 0}, "Custom": {"aId": "left", "aOff": {"x": 0.5}, "bId": "right", "bOff": {"x": -0.5}}}
            """);
        var stone = Toys[1];
        Toys[0].FallOff();
        Controller.CurrentLevel!.Owner.GetAllBelow<Table>()[1].Owner.Destroy();
        RunSeconds(3);
        Assert.True(stone == null || stone.Owner.Position.Y < 7.8f, $"hovers at {(stone != null ? stone.Owner.Position : default)}");
    }

    [Fact]
    public void A_rope_stays_on_a_machine_whose_toy_is_gone()
    {
        Play("""
            {"Id": "Hammer", "Position": {"x": 0, "y": 12, "z": 0}, "Custom": {"uid": "hammer"}},
            {"Id": "Table_Rect", "Position": {"x": 6, "y": 3, "z": 0}},
            {"Id": "Stone_1", "Position": {"x": 6, "y": 3.5, "z": 0}},
            {"Id": "Box_1", "Position": {"x": 7, "y": 3.5, "z": 0}, "Custom": {"uid": "box"}},
            {"Id": "TwoEndRope", "Position": {"x": 6, "y": 8, "z": 0}, "Custom": {"aId": "hammer", "bId": "box"}}
            """);
        var rope = Find<TwoEndRope>().Owner.GetBelow<Rope>()!;
        Toys.OfType<Box>().Single().FallOff();
        RunSeconds(0.5);
        Assert.True(rope.Enabled);
    }

    [Fact]
    public void A_toy_whose_rope_lost_the_other_one_stays_on_its_table_and_can_be_shot_off()
    {
        Play("""
            {"Id": "Table_Rect", "Position": {"x": 0, "y": 8, "z": 0}, "Custom": {"w": 5, "d": 1.4}},
            {"Id": "Stone_1", "Position": {"x": 0, "y": 8.5, "z": 0}, "Custom": {"uid": "stone"}},
            {"Id": "Table_Rect", "Position": {"x": 0, "y": 5, "z": -2.5}, "Custom": {"w": 5, "d": 1.4}},
            {"Id": "Box_1", "Position": {"x": 0, "y": 5.5, "z": -2.5}, "Custom": {"uid": "box"}},
            {"Id": "TwoEndRope", "Position": {"x": 0, "y": 8, "z": 0}, "Custom": {"aId": "stone", "aOff": {"y": 0.5, "z": -0.5}, "bId": "box", "bOff": {"y": 0.5}}}
            """);
        Toys.OfType<Box>().Single().FallOff();
        RunSeconds(2);
        var stone = Toys.OfType<Stone>().Single();
        Assert.InRange(stone.Owner.Position.Y, 8, 9);
        Assert.True(BallController.Instance!.LaunchCurrentBall(stone.Owner.Position));
        RunSeconds(2);
        Assert.Equal(0, Controller.LevelObstaclesLeft);
    }

    [Theory]
    [InlineData("ball")]
    [InlineData("rocket")]
    [InlineData("blast")]
    public void A_balloon_that_pops_drops_what_hangs_on_it(string cause)
    {
        Play("""
            {"Id": "Table_Rect", "Position": {"x": 0, "y": 8, "z": 0}},
            {"Id": "Tnt_1", "Position": {"x": 3, "y": 8.5, "z": 0}},
            {"Id": "TwoEndRope", "Position": {"x": 6, "y": 7, "z": 0}, "Custom": {"aId": "toy", "a": {"x": 0}, "b": {"x": 0, "y": 2}}},
            {"Id": "Box_1", "Position": {"x": 6, "y": 7, "z": 0}, "Custom": {"uid": "toy"}}
            """);
        RunSeconds(0.5);
        if (cause == "blast") Toys.OfType<Tnt>().Single().Explode(1, -1);
        else
        {
            var cannon = BallController.Instance!;
            if (cause == "rocket") cannon.LoadedBallRb!.Owner.Get<Ball>()!.ConfigurePiercing(new PiercingSettings());
            Assert.True(cannon.LaunchCurrentBall(Find<Balloon>().Owner.Position + Vector3.UnitY));
        }

        RunSeconds(2);
        Assert.Equal(cause == "blast" ? 0 : 1, Controller.LevelObstaclesLeft);
    }

    [Fact]
    public void What_hangs_on_a_balloon_comes_to_rest_on_a_slow_machine_too()
    {
        const double Frame = 1 / 35.0;
        Play("""
            {"Id": "TwoEndRope", "Position": {"x": 0, "y": 8, "z": 0}, "Custom": {"aId": "toy", "a": {"x": 0}, "b": {"x": 0, "y": 2.5}}},
            {"Id": "JamJarRed_1", "Position": {"x": 0, "y": 8, "z": 0}, "Custom": {"uid": "toy"}}
            """);
        RunFrames(100, Frame);
        Assert.Equal(0, PhysicsPerformanceManager.Instance!.QualityNormalized);
        var jar = Toys.Single().Body!;
        jar.Velocity = new Vector3(0, 0, 9);
        RunFrames(350, Frame);
        Assert.Equal(0, jar.Velocity.Length(), 0.3f);
    }

    [Theory]
    [InlineData(2.5f, true)]
    [InlineData(-3, false)]
    public void What_hangs_below_all_tables_can_be_aimed_at(float y, bool shoots)
    {
        Play("""
            {"Id": "Table_Rect", "Position": {"x": 0, "y": 8, "z": 0}},
            {"Id": "TwoEndRope", "Position": {"x": 6, "y": 2.5, "z": 0}, "Custom": {"aId": "toy", "a": {"x": 0}, "b": {"x": 0, "y": 2.5}}},
            {"Id": "JamJarRed_1", "Position": {"x": 6, "y": 2.5, "z": 0}, "Custom": {"uid": "toy"}}
            """);
        var place = Controller.GameplayCamera!.WorldToScreen(new Vector3(6, y, 0)).AsVector2();
        Assert.Equal(shoots, BallController.Instance!.IsTapInShootableArea(place));
    }

    /// <summary>While it does, a ball can still pop it: then the rope goes, too.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]    // as in a stage that isn't shown yet
    public void A_balloon_that_holds_nothing_any_more_flies_off_with_its_rope(bool pops, bool isHidden)
    {
        Play("""
            {"Id": "Table_Rect", "Position": {"x": 0, "y": 3, "z": 0}},
            {"Id": "Box_1", "Position": {"x": 0, "y": 3.5, "z": 0}},
            {"Id": "TwoEndRope", "Position": {"x": 6, "y": 7, "z": 0}, "Custom": {"aId": "toy", "a": {"x": 0}, "b": {"x": 0, "y": 2}}},
            {"Id": "JamJarRed_1", "Position": {"x": 6, "y": 7, "z": 0}, "Custom": {"uid": "toy"}}
            """);
        var (rope, balloon) = (Find<TwoEndRope>().Owner.GetBelow<Rope>()!, Find<Balloon>());
        RunSeconds(1);
        Assert.Equal(9, balloon.Owner.Position.Y, 0.01f);
        rope.Owner.Parent!.SetActive(!isHidden);
        Toys.OfType<JamJar>().Single().Explode(1, -1);
        RunFrames(2);
        rope.Owner.Parent.SetActive(true);
        RunSeconds(1);
        Assert.InRange(balloon.Owner.Position.Y, 11, 15);
        Assert.Equal(balloon.Owner.Position.Y, rope.GetEndSegment(1)!.Position.Y, 0.5f);
        if (pops) balloon.Pop();
        else RunSeconds(3);
        RunFrames(1);
        Assert.True(rope == null || !rope.Enabled);
        Assert.True(balloon == null);
    }

    [Fact]
    public void A_written_rope_can_be_read_back()
    {
        Play("""{"Id": "TwoEndRope"}, {"Id": "Hammer"}""");
        var (rope, hammer) = (Find<TwoEndRope>(), Find<Hammer>());
        hammer.ReadCustomData(new JsonObject { ["uid"] = "head" });
        rope.ReadCustomData(
            (JsonObject)JsonNode.Parse("""{"a": {"x": -4}, "aId": "head", "aOff": {"x": 1}, "bFree": true, "extraLen": 2}""")!);
        rope.PostDeserialize(new Dictionary<string, Entity> { ["head"] = hammer });
        var data = new JsonObject();
        rope.WriteCustomData(data);
        Assert.Equal("""
            {"a":{"x":-4,"y":0,"z":0},"b":{"x":3,"y":0,"z":0},"extraLen":2,"aId":"head","aOff":{"x":1,"y":0,"z":0},"bFree":true}
            """.Trim(), data.ToJsonString());
    }

    static T Find<T>()
        where T : Component => Scenes.FindComponents<T>().Single(static found => found.Owner.Scene!.Name == "Gameplay");
}
