using System.Numerics;
using Core.Gameplay;
using Engine.Audio;
using Engine.Content;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Input;

namespace Game.Tests.World.Cannon;

/// <summary>Base of tests with the game's own cannon, ready to shoot, and nothing else unless a test adds it.</summary>
public abstract class CannonTest : GameTest
{
    protected CannonTest()
    {
        PlayerInput.Connect();
        AudioMixer.Connect(openDevice: false);
        Cannon = Assets.Load<SceneObject>("cannon/Cannon").Clone(new Vector3(0, 0, -26), Quaternion.Identity)
            .Get<BallController>()!;
        Cannon.SetEnabled(true);
        Cannon.ResetBall();
    }

    protected BallController Cannon { get; }

    /// <summary>Shoots the loaded ball and returns its body.</summary>
    protected Rigidbody ShootAt(Vector3 target)
    {
        var body = Cannon.LoadedBallRb!;
        Assert.True(Cannon.LaunchCurrentBall(target));
        return body;
    }

    protected static Camera AddCamera()
    {
        var camera = new SceneObject("Camera") { Tag = Camera.MainTag, LocalPosition = new Vector3(0, 9, -56) }.Add<Camera>();
        camera.FieldOfView = 30;
        return camera;
    }

    /// <summary>A cube that floats until it is hit.</summary>
    protected static T AddToy<T>(Vector3 position, float size = 2) where T : Obstacle, new()
    {
        var toy = SceneObject.CreateTemplate("Toy");
        toy.Layer = Layers.Find("Obstacle");
        toy.Add<BoxCollider>().Size = new Vector3(size);
        toy.Add<Rigidbody>().UsesGravity = false;
        toy.Add<T>();
        return toy.Clone(position, Quaternion.Identity).Get<T>()!;
    }
}
