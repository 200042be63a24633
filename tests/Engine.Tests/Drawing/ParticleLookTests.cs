using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Tests.Drawing;

/// <summary>Looks at one soft white particle, four units wide and one high, that flies towards the camera.</summary>
public class ParticleLookTests : DrawingTest
{
    readonly Camera m_camera;
    readonly ParticleLook m_look;

    public ParticleLookTests()
    {
        m_camera = new SceneObject("Camera").Add<Camera>();
        m_camera.Orthographic = true;
        m_camera.BackgroundColor = Color.Black;
        m_camera.Owner.Position = new Vector3(0, 0, -20);

        var system = new SceneObject("Effect").Add<ParticleSystem>();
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

    static bool IsLit(int x, int y)
    {
        using var picture = DrawFrame();
        return At(picture, x, y).Red > 128;
    }
}
