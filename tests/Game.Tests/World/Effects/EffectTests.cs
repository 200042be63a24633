using System.Numerics;
using Core.Gameplay;
using Engine.Content;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Maths;

namespace Game.Tests.World.Effects;

public sealed class EffectTests : GameTest
{
    [Fact]
    public void Effects_go_when_they_are_done_or_the_level_is()
    {
        var template = SceneObject.CreateTemplate("Long");
        template.Add<ParticleSystem>().Effect =
            new ParticleEffect { Duration = 1, Delay = 0.5f, Lifetime = new MinMaxCurve(0.2f, 1.5f) };
        var brief = Vfx.SpawnTransient(template, Vector3.One, Quaternion.Identity);
        var full = Vfx.SpawnTransientFull(template, Vector3.One, Quaternion.Identity, 2);
        Assert.Equal(new Vector3(2), full!.LocalScale);
        RunFrames(65);
        Assert.Equal((true, false), (brief == null, full == null));
        RunFrames(120);
        Assert.True(full == null);
        full = Vfx.SpawnTransientFull(template, Vector3.One, Quaternion.Identity);
        Vfx.ClearAll();
        Assert.True(full == null);
    }

    [Theory]
    [InlineData(-1, 10)]    // nothing hit it
    [InlineData(8, 8)]
    [InlineData(24, 11)]
    [InlineData(90, 14)]
    public void Harder_hits_throw_particles_further(float impactSpeed, float speed)
    {
        var template = Assets.Load<SceneObject>("effects/PumpkinBurst");
        var effect = Vfx.SpawnTransient(template, Vector3.Zero, Quaternion.Identity)!;
        ImpactVfx.Apply(effect, impactSpeed);
        Assert.Equal(speed, SpeedOf(effect), 0.01f);
        Assert.Equal(10, SpeedOf(template));

        static float SpeedOf(SceneObject o) => o.Find("Flesh")!.Get<ParticleSystem>()!.Effect!.Speed.ConstantMax;
    }

    [Fact]
    public void Fading_bodies_share_one_twin_of_each_material()
    {
        var material = Assets.Load<Material>("materials/stone");
        var (a, b) = (ShowBox(material), ShowBox(material));
        var fader = new BrokenPieceFader();
        fader.AddHierarchy(a.Owner, writeDepth: true);
        fader.Add(b.Owner, writeDepth: true);
        Assert.Same(a.Material, b.Material);
        Assert.Equal(BlendMode.Normal, a.Material!.Blend);
        Assert.Equal(BlendMode.None, material.Blend);
        foreach (var (alpha, shadows) in new[] { (0.5f, ShadowMode.On), (0.2f, ShadowMode.Off), (0.4f, ShadowMode.On) })
        {
            fader.SetAlpha(alpha, shadowCutoffAlpha: 0.3f);
            Assert.Equal((alpha, shadows), (a.Opacity, a.Shadows));
        }
    }

    [Fact]
    public void Pieces_wait_for_their_moment_and_then_reach_their_speed_step_by_step()
    {
        var body = ShowBox(null).Owner.Add<Rigidbody>();
        body.UsesGravity = false;
        bool isSeen = false;
        var carry = new Vector3(1, 0, 0);
        BrokenPieceBurst.Schedule(body.Owner, [new PieceKick(body, new Vector3(0, 6, 0), default)], carry, delaySteps: 2,
            rampSteps: 3, () => isSeen = true);
        var speeds = new List<(bool, float)>();
        for (int i = 0; i < 6; i++)
        {
            Engine.Loop.FrameLoop.RunFrame(Engine.Loop.Time.PhysicsStep);
            speeds.Add((isSeen, MathF.Round(body.Velocity.Y)));
        }

        Assert.Equal([(false, 0), (false, 0), (true, 2), (true, 4), (true, 6), (true, 6)], speeds);
        Assert.Equal(1, body.Velocity.X, 0.01f);
    }

    static MeshRenderer ShowBox(Material? material)
    {
        var renderer = new SceneObject("Box").Add<MeshRenderer>();
        renderer.Material = material;
        return renderer;
    }
}
