using System.Numerics;
using System.Text.Json.Nodes;
using Core.Gameplay;
using Engine.Content;
using Engine.Drawing;
using Engine.Dynamics;

namespace Game.Tests.World.Obstacles;

public sealed class ClearingTests : AttemptTest
{
    const string Table = """{"Id": "Table_Rect", "Position": {"x": 0, "y": 4, "z": 0}},""";

    [Fact]
    public void A_toy_that_falls_down_counts_once_and_its_pieces_fade_away()
    {
        Play(Table
            + """{"Id": "Box_2", "Position": {"x": 0, "y": 5, "z": 0}}, {"Id": "Box_2", "Position": {"x": 12, "y": 3, "z": 0}}""");
        Assert.Equal(1, Controller.LevelObstaclesLeft);
        var toy = Toys.Single(static toy => toy.Completed);
        Assert.True(toy.Body == null);
        Assert.False(toy.RendererRoot!.IsActive);
        Assert.Equal(5, toy.Owner.GetAllBelow<Rigidbody>().Count);
        RunSeconds(2);
        Assert.Equal(1, Controller.LevelObstaclesLeft);
        Assert.Equal("Box_2", Assert.Single(Toys).Owner.Name);
    }

    /// <summary>
    /// One of each in the air: the first two are tied together, and the magnets stick. What hangs there for good is shot in the end.
    /// </summary>
    [Theory]
    [InlineData("floor", 1)]
    [InlineData("water", 2)]
    [InlineData("sand", 3)]
    [InlineData("ball", 1)]
    [InlineData("rocket", 1)]
    [InlineData("wand", 1)]
    [InlineData("blast", 1)]
    [InlineData("edge", 1)]
    [InlineData("accident", 1)]
    public void Every_kind_of_toy_counts_once_whatever_ends_it(string end, int arena)
    {
        int row = 0;
        var toys = Assets.Load<EntityDatabase>("EntityDatabase").All.OfType<Obstacle>().DistinctBy(static toy => toy.Kind)
            .Select(toy => $$"""
                {"Id": "{{toy.Owner.Name}}", "Custom": {"uid": "{{row}}"},
                  "Position": {"x": 0, "y": 14, "z": {{(row += toy.Type == ObstacleType.RedMagnet ? 1 : 8)}}} }
                """);
        Play(Table + """
            {"Id": "Stone_2", "Position": {"x": 0, "y": 5, "z": 0}},
            {"Id": "TwoEndRope", "Position": {"x": 0, "y": 14, "z": 0}, "Custom": {"aId": "0", "bId": "8"}},
            """ + string.Join(", ", toys), header: $"\"Arena\": {arena},");
        ObstacleType[] kinds = [.. Falling().Select(static toy => toy.Type).Order()];
        var tally = new Tally();
        LevelListeners.Add(tally);
        foreach (var toy in Falling().Where(static toy => toy.Type != ObstacleType.RedMagnet))
        {
            if (end is "ball" or "rocket") Hit(toy, new Vector3(60, 0, 0), end == "rocket");
            else if (end == "wand") toy.Vanish(1, null, false, 1, -1);
            else if (end == "blast") toy.Explode(1, -1);
            else if (end == "edge") toy.FallOff();
            else if (end == "accident") toy.Owner.Destroy();
        }

        RunSeconds(2);
        for (int balls = 0; balls < 9 && Falling().Any(); balls++)
        {
            foreach (var toy in Falling()) Hit(toy, new Vector3(0, 0, 60));
            RunSeconds(1);
        }

        Assert.Equal((AttemptState.Playing, 1), (Controller.State, Controller.LevelObstaclesLeft));
        Assert.Equal(kinds, tally.Cleared.Order());

        static IEnumerable<Obstacle> Falling() => Toys.Where(static toy => !toy.Completed && toy.Owner.Name != "Stone_2");
    }

    [Theory]
    [InlineData(0, 60)]
    [InlineData(-200, 30)]
    [InlineData(0, -20, true)]
    [InlineData(0, 2000, true, true)]
    [InlineData(-2000, 5, true, true)]
    [InlineData(float.NaN, 5, true, true)]
    public void A_toy_that_left_the_world_counts_as_cleared(float x, float y, bool isCleared = false, bool isWarned = false)
    {
        Play(Table + """{"Id": "Stone_2", "Position": {"x": 0, "y": 5, "z": 0}}, {"Id": "Box_2", "Position": {"x": 0, "y": 7, "z": 0}}""");
        Toys[1].Owner.Position = new Vector3(x, y, 0);
        RunFrames(5);
        Assert.Equal(isCleared ? 1 : 2, Controller.LevelObstaclesLeft);
        Assert.Equal(5, Toys[0].Owner.Position.Y, 0.03f);
        Assert.Equal(isWarned, TakeProblems().Length > 0);
    }

    [Theory]
    [InlineData(0.1, false)]
    [InlineData(0.4, true)]
    public void A_ball_shatters_only_toys_that_have_been_in_the_air_for_a_while(double airborne, bool shatters)
    {
        Play(Table + """{"Id": "Box_2", "Position": {"x": 0, "y": 5, "z": 0}}""");
        RunSeconds(0.2);
        var toy = Toys[0];
        toy.Body!.UsesGravity = false;
        toy.Owner.Position += new Vector3(0, 4, 0);
        RunSeconds(airborne - 0.05);
        Hit(toy, new Vector3(0, 0, 60));
        RunSeconds(0.15);
        Assert.Equal(shatters, toy.Completed);
    }

    [Fact]
    public void A_ball_that_is_gone_is_not_touched_any_more()
    {
        Play(Table + """{"Id": "Box_2", "Position": {"x": 0, "y": 5, "z": 0}}""");
        var toy = Toys[0];
        var ball = BallController.Instance!.BallPrefab!.Clone(toy.Owner.Position + new Vector3(0, 1.5f, 0), Quaternion.Identity);
        RunSeconds(0.5);
        ball.DestroyNow();
        toy.Body!.UsesGravity = false;
        toy.Owner.Position += new Vector3(0, 4, 0);
        RunSeconds(0.2);
        Assert.False(toy.IsTouchingAnything());
    }

    [Theory]
    [InlineData("false")]
    [InlineData("true")]
    public void A_toy_that_the_level_held_still_is_hit_like_any_other(string hold)
    {
        Play(Table + """{"Id": "Box_2", "Position": {"x": 0, "y": 5, "z": 0}}""", header: $"\"StabilizeOnSpawn\": {hold},");
        Assert.Equal(hold == "true", Toys[0].Body!.IsKinematic);
        Hit(Toys[0], new Vector3(0, 0, 30));
        RunSeconds(0.1);
        Assert.Equal(15.3f, Toys[0].Body!.Velocity.Z, 0.5f);
    }

    /// <summary>Otherwise a jar would hang in the air without its balloon, and no machine could move a toy.</summary>
    [Theory]
    [InlineData("TwoEndRope", 4)]
    [InlineData("WreckingBall", 0)]
    [InlineData("Pinata", 0)]
    public void Toys_that_the_level_held_still_are_free_once_a_ball_has_hit_anything_that_moves(string id, float above)
    {
        Play(Table + $$$"""
            {"Id": "Box_2", "Position": {"x": 0, "y": 5, "z": 0}},
            {"Id": "{{{id}}}", "Position": {"x": 0, "y": 14, "z": 0}, "Custom": {"rest": {"x": 0, "y": 0}, "b": {"x": 0, "y": 3} }}
            """, header: "\"StabilizeOnSpawn\": true,");
        BallController.Instance!.LaunchCurrentBall(new Vector3(0, 14 + above, 0));
        RunSeconds(1);
        Assert.False(Toys[0].Body!.IsKinematic);
    }

    [Theory]
    [InlineData("Box_2", true, true, false)]
    [InlineData("Box_2", false, true, true)]
    [InlineData("JamJarBlue_2", true, true, false)]
    [InlineData("JamJarBlue_2", true, false, true)]
    [InlineData("Pumpkin_2", true, true, true)]      // carried on, whatever the water does to others
    [InlineData("MagnetRed_2", false, false, false)]
    public void Water_clears_everything_and_carries_some(string id, bool breaks, bool detonates, bool floats)
    {
        Play(Table + $$$"""{"Id": "{{{id}}}", "Position": {"x": 0, "y": 5, "z": 0}}""");
        var toy = Toys[0];
        Assert.Equal(floats, toy.EnterWater(12, breaks, detonates));
        Assert.True(toy.Completed);
        Assert.Equal(0, Controller.LevelObstaclesLeft);
    }

    [Fact]
    public void Nothing_happens_to_toys_whose_stage_waits()
    {
        Play(Table + """{"Id": "Tnt_2", "Position": {"x": 0, "y": 5, "z": 0}}""");
        Level.HeldStage = Toys[0].Owner.Parent;
        Toys[0].Explode(1, -1);
        Toys[0].PierceBreak(1, new PierceHit(), 20);
        Hit(Toys[0], new Vector3(0, 0, 60));
        RunSeconds(0.2);
        Assert.False(Toys[0].Completed);
    }

    [Theory]
    [InlineData("""{}""", 3.52f, 0.6f)]
    [InlineData("""{"physicsDynamicFriction": 0.1}""", 3.52f, 0.6f)]
    [InlineData("""{"physicsMass": 3, "physicsDynamicFriction": 0.1}""", 3, 0.1f)]
    [InlineData("""{"physicsMass": -2}""", 0.0001f, 0.6f)]
    public void A_level_that_gives_a_mass_has_a_say_in_the_physics(string custom, float mass, float friction)
    {
        Play(Table + $$$"""{"Id": "Box_2", "Position": {"x": 0, "y": 5, "z": 0}, "Custom": {{{custom}}}}""");
        Assert.Equal(mass, Toys[0].Body!.Mass, 0.001f);
        Assert.Equal(friction, Toys[0].Get<ConvexCollider>()!.Material!.DynamicFriction);
        var written = new JsonObject();
        Toys[0].WriteCustomData(written);
        Assert.Equal(mass != 3.52f, written.ContainsKey("physicsMass"));
    }

    [Fact]
    public void A_toy_that_was_pressed_into_a_table_is_lifted_out()
    {
        Play(Table + """{"Id": "Box_2", "Position": {"x": 0, "y": 4.7, "z": 0}}""");
        Assert.Equal(5, Toys[0].Owner.Position.Y, 0.05f);
        Assert.False(Toys[0].Completed);
    }

    [Fact]
    public void A_rocket_takes_a_plank_apart_from_where_it_hits()
    {
        Play(Table + """{"Id": "Wood_6", "Position": {"x": 0, "y": 4.25, "z": 0}}""");
        var plank = Toys[0];
        PierceLeftEnd(plank);
        RunSeconds(0.05);
        var pieces = plank.Common!.BrokenPieces.ConvertAll(static piece => piece.Get<Rigidbody>()!);
        Assert.All(pieces, body => Assert.Equal(body.Owner.GetBelow<MeshRenderer>()!.Bounds.Center.X > -1.9f, body.IsKinematic));
        RunSeconds(0.5);
        Assert.DoesNotContain(pieces, static body => body.IsKinematic);
        RunSeconds(2);
        Assert.Empty(Toys);
    }

    [Fact]
    public void What_stood_on_a_pierced_toy_falls_through_its_pieces()
    {
        Play(Table
            + """{"Id": "Wood_6", "Position": {"x": 0, "y": 4.25, "z": 0}}, {"Id": "Can_2", "Position": {"x": 2, "y": 5.5, "z": 0}}""");
        var (plank, can) = (Toys[0], Toys[1]);
        PierceLeftEnd(plank);
        RunSeconds(0.2);
        Assert.Equal(5.5f, can.Owner.Position.Y, 0.02f);
        bool hasFlown = false;
        for (int i = 0; i < 40; i++)
        {
            RunFrames(1);
            hasFlown |= !can.IsTouchingAnything();
            Assert.True(can.Owner.Position.Y < 5.52f, "The pieces push the can up.");
        }

        Assert.True(hasFlown);
        Assert.Equal(5, can.Owner.Position.Y, 0.03f);
    }

    /// <summary>A ball appears right before the toy and flies into it, also while it falls.</summary>
    static void Hit(Obstacle toy, Vector3 velocity, bool isRocket = false)
    {
        var ball =
            BallController.Instance!.BallPrefab!.Clone(toy.Owner.Position - Vector3.Normalize(velocity) * 3, Quaternion.Identity);
        if (toy.Body != null) velocity += toy.Body.Velocity;
        if (isRocket) ball.Get<Ball>()!.ConfigurePiercing(new PiercingSettings());
        ball.Get<Rigidbody>()!.Velocity = velocity;
        ball.Get<Ball>()!.Launch(velocity);
    }

    static void PierceLeftEnd(Obstacle plank) => plank.PierceBreak(1, new PierceHit
    {
        Point = plank.Owner.Position + new Vector3(-2.5f, 0, 0),
        StepDelay = 0.1f,
        MaxRippleDuration = 1,
    }, 60);

    /// <summary>What events hear, such as daily tasks that ask for a kind of toy.</summary>
    sealed class Tally : ILevelListener
    {
        public List<ObstacleType> Cleared { get; } = [];

        public void OnObstaclesCleared(ObstacleType type, int count) => Cleared.Add(type);
    }
}
