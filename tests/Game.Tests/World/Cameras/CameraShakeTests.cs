using System.Numerics;
using Core.Gameplay;
using Engine.Drawing;
using Foundation.Cameras;
using Foundation.Feedbacks;

namespace Game.Tests.World.Cameras;

public sealed class CameraShakeTests : GameTest
{
    readonly CameraShake m_shake;

    public CameraShakeTests() => m_shake = new SceneObject("Camera").Add<CameraShake>();

    [Fact]
    public void A_weaker_shake_waits_until_the_stronger_one_has_calmed_down()
    {
        Ask(ShakeMode.Epic, 1);
        Ask(ShakeMode.Medium, 1);
        Assert.Equal(5.6f, m_shake.CurrentAngle(), 0.001f);
        RunFrames(20);
        Ask(ShakeMode.Medium, 1);
        Assert.Equal(2.88f, m_shake.CurrentAngle(), 0.001f);
    }

    [Theory]
    [InlineData(ShakeMode.None, 1)]
    [InlineData(ShakeMode.Epic, -1)]
    public void Some_moments_shake_nothing(ShakeMode mode, float strength)
    {
        Ask(mode, strength);
        Assert.Equal(0, m_shake.CurrentAngle());
    }

    [Fact]
    public void The_camera_comes_back_to_rest()
    {
        Ask(ShakeMode.Medium, 1);
        RunFrames(5);
        Assert.NotEqual(Quaternion.Identity, m_shake.Owner.LocalRotation);
        RunFrames(20);
        Assert.Equal(Quaternion.Identity, m_shake.Owner.LocalRotation);
    }

    [Fact]
    public void The_view_swells_at_an_explosion_and_other_code_finds_it_at_rest()
    {
        var camera = m_shake.Owner.Add<Camera>();
        camera.FieldOfView = 20;
        new Feedback { PunchSizeMode = PunchSizeMode.Medium }.Play();
        RunFrames(4);
        Assert.InRange(camera.FieldOfView, 20.3f, 20.7f);
        m_shake.OnUpdate();
        Assert.Equal(20, camera.FieldOfView);
        RunFrames(20);
        Assert.Equal(20, camera.FieldOfView);
    }

    static void Ask(ShakeMode mode, float strength)
    {
        // A feedback of no strength asks for nothing, so the camera is asked directly.
        if (strength > 0) new Feedback { ShakeMode = mode }.Play(strength);
        else CameraShake.Instance!.Shake(strength, 1);
    }
}
