using System.Numerics;
using Core.Gameplay;
using Engine.Assets;
using Engine.Audio;
using Engine.Input;
using Engine.Physics;

namespace Game.Tests.Gameplay.Cannon;

/// <summary>Base of tests with the game's own cannon, ready to shoot, and nothing else unless a test adds it.</summary>
public abstract class CannonTest : GameTest
{
    protected CannonTest()
    {
        PlayerInput.Connect();
        AudioMixer.Connect(openDevice: false);
        Cannon = Assets.Load<SceneObject>("cannon/Cannon").Clone(new Vector3(0, 0, -26), Quaternion.Identity).Get<BallController>()!;
        Cannon.SetEnabled(true);
        Cannon.ResetBall();
    }

    protected BallController Cannon { get; }

    /// <summary>Shoots the loaded ball and gives its body.</summary>
    protected Rigidbody ShootAt(Vector3 target)
    {
        var body = Cannon.LoadedBallRb!;
        Assert.True(Cannon.LaunchCurrentBall(target));
        return body;
    }
}
