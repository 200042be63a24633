using System.Numerics;
using Engine.Content;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Tests.Drawing;

/// <summary>Looks at one soft white particle, four units wide and one high, that flies towards the camera.</summary>
public class ParticleLookTests : DrawingTest
{
    readonly Camera m_camera;
    readonly ParticleSystem m_system;
    readonly ParticleLook m_look;

    public ParticleLookTests()
    {
        m_camera = new SceneObject("Camera").Add<Camera>();
        m_camera.Orthographic = true;
        m_camera.BackgroundColor = Color.Black;
        m_camera.Owner.Position = new Vector3(0, 0, -20);

        var system = m_system = new SceneObject("Effect").Add<ParticleSystem>();
        system.Owner.Rotation = Angles.FromEuler(-90, 0, 0);
        system.Effect = new ParticleEffect { Lifetime = 100, Speed = 0.01f, Size = 4, Height = 1 };
        system.Emit(1);
        m_look = system.Effect.Look;
    }

    [Fact]
    public void A_stretched_one_is_seen_from_its_end_unless_told_otherwise()
    {
        if (!CanDraw) return;
        (m_look.Mode, m_look.Stretch) = (ParticleMode.Stretched, new Vector2(4, 0));
        Assert.False(IsLit(100, 60));
        m_look.FreeformStretching = true;
        Assert.True(IsLit(100, 60));
    }

    [Fact]
    public void The_motion_of_the_camera_may_stretch_it()
    {
        if (!CanDraw) return;
        (m_look.Mode, m_look.Stretch) = (ParticleMode.Stretched, new Vector2(1, 0.1f));
        Assert.False(IsLit(115, 50));
        m_look.CameraVelocityScale = 1;
        m_camera.Owner.Position -= new Vector3(0.5f, 0, 0);
        Assert.True(IsLit(115, 50));
    }

    [Fact]
    public void It_leans_with_the_camera_unless_told_otherwise()
    {
        if (!CanDraw) return;
        m_camera.Owner.Rotation = Angles.FromEuler(0, 0, 45);
        Assert.True(IsLit(110, 50));
        m_look.AllowRoll = false;
        Assert.False(IsLit(110, 50));
    }

    [Theory]
    [InlineData(ParticleAlignment.View, true)]
    [InlineData(ParticleAlignment.Velocity, true)]
    [InlineData(ParticleAlignment.Emitter, false)] // seen from its edge
    public void Its_alignment_decides_which_side_is_seen(ParticleAlignment alignment, bool isSeen)
    {
        if (!CanDraw) return;
        m_look.Alignment = alignment;
        Assert.Equal(isSeen, IsLit(110, 50));
    }

    [Theory]
    [InlineData(0f, 1f, true)]
    [InlineData(1f, 0f, false)]
    public void Of_several_bodies_it_has_one_by_their_weights(float nothing, float box, bool isSeen)
    {
        if (!CanDraw) return;
        m_system.Materials = [new Material { Shader = "unlit" }];
        (m_look.Mode, m_look.MoreMeshes, m_look.MeshWeights) =
            (ParticleMode.Mesh, [Assets.Load<Mesh>("box")], [nothing, box]);
        Assert.Equal(isSeen, IsLit(100, 50));
    }

    [Fact]
    public void Streams_follow_one_another_without_gaps()
    {
        var effect = m_system.Effect!;
        effect.Custom2 = new ParticleNumbers { X = 7, W = 8 };
        effect.Streams = [ParticleStream.Life, ParticleStream.Custom2, ParticleStream.Life];
        var extras = new ParticleView(m_system, time: 0).ExtrasOf(new Particle { Age = 1, Lifetime = 2 });
        Assert.Equal((new Vector4(0.5f, 7, 0, 0), new Vector4(8, 0.5f, 0, 0)), (extras.Custom1, extras.Custom2));

        effect.Streams = [ParticleStream.Custom1, ParticleStream.Custom2, ParticleStream.Random, ParticleStream.Life];
        Assert.Throws<InvalidDataException>(effect.OnLoaded);
    }

    [Theory]
    [InlineData(ParticleCulling.AlwaysSimulate, 1)]
    [InlineData(ParticleCulling.Pause, 0)]
    [InlineData(ParticleCulling.PauseAndCatchUp, 1)]
    public void Out_of_sight_it_may_stand_still(ParticleCulling culling, float way)
    {
        if (!CanDraw) return;
        (m_system.Effect!.Culling, m_system.Effect.Motion.X) = (culling, 1);
        m_camera.Owner.Position += new Vector3(100, 0, 0);
        RunFrames(60);
        Assert.Equal(culling == ParticleCulling.AlwaysSimulate ? 1 : 0, m_system.Bounds.Center.X, 0.1f);
        m_camera.Owner.Position -= new Vector3(100, 0, 0);
        RunFrames(2);
        Assert.Equal(way, m_system.Bounds.Center.X, 0.1f);
    }

    [Theory]
    [InlineData(TrailTextureMode.Stretch, false)]
    [InlineData(TrailTextureMode.Repeat, true)]
    public void The_texture_of_a_trail_wraps_only_if_it_is_laid_more_than_once(TrailTextureMode mode, bool wraps)
    {
        if (!CanDraw) return;
        var (texture, material) = (new Texture("Dashes", 2, 2), new Material { Shader = "ribbon" });
        material.Values.Set(Material.MainTextureValue, texture);
        m_system.Effect!.Trails = new ParticleTrails { Ribbons = 1, TextureMode = mode, Material = material };
        m_system.Emit(3);
        DrawFrame().Dispose();
        Assert.Equal(wraps, texture.Repeats);
    }

    static bool IsLit(int x, int y)
    {
        using var picture = DrawFrame();
        return At(picture, x, y).Red > 128;
    }
}
