using System.Numerics;
using Core.Gameplay;
using Engine.Content;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Maths;

namespace Game.Tests.World.Arena;

public sealed class WaterTests : GameTest
{
    readonly WaterSurface m_water;

    public WaterTests() => m_water = Assets.Load<SceneObject>("arenas/Water").Clone().GetBelow<WaterSurface>()!;

    [Theory]
    [InlineData("Box_1", 0)]        // lands flat: its splash is held back
    [InlineData("Can_1", 40)]       // lands on its rim: its splash comes early
    [InlineData("Tnt_1", 25)]
    public void A_toy_is_cleared_at_the_surface_splashes_once_floats_and_sinks(string kind, float tilt)
    {
        var toy = Place(kind, new Vector3(0, 3, 0), tilt).Get<Obstacle>()!;
        RunFrames(20);
        Assert.False(toy.Completed);
        RunFrames(14);
        Assert.True(toy.Completed);
        Assert.Single(m_water.Owner.GetAllBelow<WaterSplash>());
        RunFrames(50);
        Assert.InRange(toy.Owner.Position.Y, -0.5f, 0.5f);
        RunFrames(200);
        Assert.True(toy == null);
        Assert.Equal(0, m_water.FloaterCount);
    }

    [Fact]
    public void Floaters_wait_while_the_level_is_frozen()
    {
        var toy = Place("Box_1", new Vector3(0, 0.6f, 0));
        RunFrames(30);
        Physics.Mode = PhysicsMode.Script;
        RunFrames(400);
        Assert.True(toy != null);
    }

    [Fact]
    public void A_full_pool_refuses_ripples_and_cuts_old_splashes_short()
    {
        for (int i = 0; i < 100; i++) m_water.Ripple(Vector3.Zero, 1);
        Assert.InRange(m_water.Owner.GetAllBelow<WaterSplash>().Count, 1, WaterSurface.MaxSplashInstances - 1);
        for (int i = 0; i < 100; i++) m_water.Splash(Vector3.Zero, 1, null, minor: false);
        Assert.Equal(WaterSurface.MaxSplashInstances, m_water.Owner.GetAllBelow<WaterSplash>().Count);
    }

    [Theory]
    [InlineData(2, -2, 0, true, 0.5f)]
    [InlineData(0, -1, 0, true, 0)]
    [InlineData(1, 0, 0, false, 0)]
    [InlineData(1, -1, -100, false, 0.5f)]      // before the near edge
    public void A_way_crosses_the_surface_only_downwards_and_within_the_water(float from, float to, float z, bool crosses, float at)
    {
        Assert.Equal(crosses, m_water.CrossesSurface(new Vector3(0, from, z), new Vector3(0, to, z), out float fraction));
        Assert.Equal(at, fraction);
    }

    [Theory]
    [InlineData("Table_Round", 1)]
    [InlineData("Table_Rect", 4)]
    public void Each_leg_has_a_ring_that_follows_the_waterline_and_goes_with_its_table(string kind, int legs)
    {
        var table = Place(kind, new Vector3(0, 3, 0));
        WaterSurface.LevelWaterline = 0.7f;
        RunFrames(2);
        Assert.Equal(legs, Rings().Count);
        Assert.All(Rings(), ring => Assert.InRange(ring.Owner.Position.Y, 0.7f, 0.8f));
        table.Destroy();
        RunFrames(2);
        Assert.Empty(Rings());
    }

    [Fact]
    public void A_boat_has_a_ring_at_rest_and_a_wake_and_spray_under_way()
    {
        var boat = Place("Boat", new Vector3(0, 1.5f, 0));
        RunFrames(30);
        Assert.Single(Rings());
        for (int i = 0; i < 30; i++)
        {
            boat.Position += new Vector3(0.1f, 0, 0);
            RunFrames(1);
        }

        var wake = m_water.Owner.GetBelow<WaterWake>()!;
        Assert.Empty(Rings());
        Assert.True(wake.Get<MeshRenderer>()!.Bounds.Size.X > 8);
        Assert.Equal((true, false), (Sprays("SprayRight"), Sprays("SprayLeft")));
        boat.Destroy();
        RunFrames(120);
        Assert.True(wake == null);

        bool Sprays(string rig) => boat.Find(rig)!.GetBelow<ParticleSystem>()!.ParticleCount > 0;
    }

    List<WaterFloatRing> Rings() => m_water.Owner.GetAllBelow<WaterFloatRing>();

    static SceneObject Place(string kind, Vector3 position, float tilt = 0) =>
        Assets.Load<SceneObject>("entities/" + kind).Clone(position, Angles.FromEuler(0, 0, tilt));
}
