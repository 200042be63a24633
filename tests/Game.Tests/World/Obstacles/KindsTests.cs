using System.Numerics;
using Core.Gameplay;
using Engine.Content;
using Engine.Dynamics;
using Game.Tests.World.Cannon;

namespace Game.Tests.World.Obstacles;

/// <summary>What makes the special kinds special, each on a floor of its own.</summary>
public sealed class KindsTests : CannonTest
{
    static readonly Vector3 s_middle = new(0, 5, 0);

    public KindsTests()
    {
        var table = new SceneObject("Table") { Layer = Layers.Find("LevelPlatform") }.Add<BoxCollider>();
        table.Size = new Vector3(30, 2, 8);
        table.Owner.Position = new Vector3(0, 3, 0);
    }

    [Theory]
    [InlineData(5, 72, 57.6f, 1.875f)]    // at 0.8 of its speed, and the next hit counts as 1.5 times the speed
    [InlineData(5, 20, 16, 1.875f)]
    [InlineData(5, 7, 0, 1)]              // too slow
    [InlineData(5.95f, 40, 0, 1)]         // at the upper band
    public void A_bouncer_turns_fast_balls_back_and_hardly_moves(float height, float speed, float speedAfter, float boost)
    {
        var bouncer = Place("Bouncer_2", s_middle);
        RunFrames(2);
        var ball = Throw(new Vector3(0, height, -3), new Vector3(0, 0, speed));
        while (ball.Velocity.Z >= speed * 0.99f) RunFrames(1);
        RunFrames(1);
        if (speedAfter > 0)
        {
            Assert.Equal(-speedAfter, ball.Velocity.Z, 0.5f);
            Assert.True(bouncer.Body!.Velocity.Length() < speed * 0.08f);
        }
        else
        {
            Assert.True(ball.Velocity.Z > 0);
        }

        Assert.Equal(boost, ball.Get<Ball>()!.ImpactScale, 0.01f);
    }

    [Fact]
    public void Magnets_of_two_colours_become_one_body_and_end_together()
    {
        var blue = Place("MagnetBlue_2", s_middle);
        var red = Place("MagnetRed_2", s_middle + new Vector3(3, 0, 0));
        var other = Place("MagnetRed_2", s_middle + new Vector3(-3, 0, 0));
        float mass = blue.Get<Rigidbody>()!.Mass;
        RunFrames(150);
        var magnets = new[] { blue, red, other }.Select(static m => (Magnet)m).ToArray();
        // As with a stage that was shown before the first shot, and waits for its turn.
        var root = magnets[0].ClusterBody!.Owner;
        root.SetActive(false);
        root.SetActive(true);
        Assert.Single(magnets.Select(static m => m.ClusterBody).Distinct());
        Assert.Equal(magnets.Sum(static m => m.ComputeMass()), magnets[0].ClusterBody!.Mass, 0.01f);
        float[] places = [.. magnets.Select(static m => m.Owner.Position.X).Order()];
        Assert.Equal((1.82f, 1.82f), (places[1] - places[0], places[2] - places[1]), Near);
        red.Explode(1, -1);
        Assert.All(magnets, static m => Assert.True(m.Completed));
        RunFrames(1);
        Assert.All(magnets, static m => Assert.True(m == null));
    }

    [Fact]
    public void Magnets_of_one_colour_push_each_other_away()
    {
        var left = Place("MagnetRed_2", s_middle);
        var right = Place("MagnetRed_2", s_middle + new Vector3(1.9f, 0, 0));
        RunFrames(60);
        Assert.True(right.Owner.Position.X - left.Owner.Position.X > 2);
    }

    [Fact]
    public void Tnt_throws_things_away_and_sets_off_what_explodes_nearby()
    {
        var tnt = Place("Tnt_2", s_middle);
        var near = Place("JamJarRed_2", s_middle + new Vector3(2, 0, 0));
        var far = Place("JamJarRed_2", s_middle + new Vector3(-3.6f, 0, 0));
        var box = Place("Box_2", s_middle + new Vector3(0, 0, 2));
        RunFrames(2);
        tnt.Explode(1, -1);
        Assert.Equal((true, false), (tnt.Completed, near.Completed));
        RunFrames(1);
        Assert.True(box.Body!.Velocity.Z > 4);
        RunFrames(7);
        Assert.Equal((true, false), (near.Completed, far.Completed));
    }

    [Fact]
    public void A_wormhole_swallows_a_ball_and_nothing_else()
    {
        var hole = Place("Wormhole_2", s_middle + new Vector3(0, 2, 0));
        var box = Place("Box_2", s_middle + new Vector3(0, 5, 0));
        RunFrames(60);
        Assert.False(hole.Completed);
        box.Owner.Destroy();
        var ball = Throw(s_middle + new Vector3(0, 2, -4), new Vector3(0, 0, 70));
        RunFrames(10);
        Assert.True(ball == null);
        Assert.True(hole.Completed);
    }

    [Fact]
    public void A_pumpkin_can_be_made_to_land_whole_and_fade_away()
    {
        var ground = new SceneObject("Ground") { Tag = "Ground" }.Add<BoxCollider>();
        ground.Size = new Vector3(90, 1, 90);
        var pumpkin = PlaceChanged("Pumpkin_2", """burstsOnFloor="false" """, new Vector3(0, 4, -20));
        RunFrames(60);
        Assert.Equal((true, true), (pumpkin.Completed, pumpkin.RendererRoot!.IsActive));
        RunFrames(60);
        Assert.True(pumpkin == null);
    }

    [Theory]
    [InlineData(0, 0, true)]
    [InlineData(0, 3, true)]       // thrown up by a ball, which doesn't count here
    [InlineData(2, 0, false)]
    public void Sand_keeps_jars_whole_that_stood_low_enough(float stood, float thrown, bool whole)
    {
        var sand = new SceneObject("Sand").Add<SandGround>();
        sand.JarBreakHeight = 1;
        Assets.Load<SceneObject>("entities/Table_Rect").Clone(new Vector3(0, 4, 0), Quaternion.Identity);
        var jar = Place("JamJarRed_2", s_middle + new Vector3(0, stood, 0));
        jar.Body!.UsesGravity = false;
        RunFrames(3);
        jar.Owner.Position += new Vector3(0, thrown, 0);
        RunFrames(3);
        Assert.Equal(whole, jar.SandKeepsWhole(sand));
        Assert.Equal(whole && thrown == 0, Counting());

        bool Counting()
        {
            sand.JarFallCountsFlight = true;
            return jar.SandKeepsWhole(sand);
        }
    }

    Obstacle PlaceChanged(string name, string changes, Vector3 position)
    {
        Directory.CreateDirectory(PathOf("more/toys"));
        File.WriteAllText(PathOf("more/toys/Changed.xml"), $"""<Use template="entities/{name}" name="Changed" {changes}/>""");
        ContentFiles.AddFolder(PathOf("more"));
        return Assets.Load<SceneObject>("toys/Changed").Clone(position, Quaternion.Identity).Get<Obstacle>()!;
    }

    static Obstacle Place(string name, Vector3 position) =>
        Assets.Load<SceneObject>("entities/" + name).Clone(position, Quaternion.Identity).Get<Obstacle>()!;

    Rigidbody Throw(Vector3 from, Vector3 velocity)
    {
        var body = Cannon.BallPrefab!.Clone(from, Quaternion.Identity).Get<Rigidbody>()!;
        body.Velocity = velocity;
        body.UsesGravity = false;
        body.Get<Ball>()!.Launch(velocity);
        return body;
    }

    static bool Near((float, float) a, (float, float) b) =>
        MathF.Abs(a.Item1 - b.Item1) < 0.05f && MathF.Abs(a.Item2 - b.Item2) < 0.05f;
}
