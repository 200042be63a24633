using System.Numerics;
using Engine.Drawing;
using Engine.Input;
using Engine.Loop;
using Foundation.Cameras;

namespace Toolbox.Tests.Cameras;

public sealed class CameraTagTests : StorageTest
{
    [Fact]
    public void The_first_camera_of_a_name_keeps_it_until_it_is_gone()
    {
        var first = MakeCamera("first");
        MakeCamera("second");
        Assert.Contains("CameraTag Main already exists. Existing gameObject: first. This: second.", Assert.Single(TakeProblems()));
        Assert.Same(first, CameraTag.MainCamera!.Owner);
        Assert.Null(CameraTag.Get("main", search: true));

        first.Destroy();
        Assert.Null((Camera?)CameraTag.MainCamera);
        Assert.Same(MakeCamera("third").Get<Camera>(), (Camera?)CameraTag.MainCamera);
    }

    [Fact]
    public void A_camera_that_was_never_switched_on_is_found_by_searching()
    {
        var o = new SceneObject("sleeper");
        o.SetActive(false);
        o.Add<Camera>();
        o.Add<CameraTag>().Tags = ["Map"];
        Assert.Null(CameraTag.Get("Map", search: false));
        Assert.Same(o.Get<Camera>(), CameraTag.Get("Map", search: true)!.Camera);
    }

    [Fact]
    public void Changes_of_the_view_are_told_in_order_and_small_ones_once_they_have_added_up()
    {
        var o = MakeCamera("camera");
        var camera = o.Get<Camera>()!;
        o.Add<CameraTransformTracker>();
        var heard = new List<string>();
        var events = DI.Resolve<EventManager>();
        events.AddListener(
            new EventListener<CameraOrthoSizeChangedEvent>((ref e) => heard.Add($"size {e.OldOrthoSize} {e.NewOrthoSize:0.##}")));
        events.AddListener(
            new EventListener<CameraPositionChangedEvent>((ref e) => heard.Add($"position {e.NewPosition.X:0.####}")));
        events.AddListener(new EventListener<CameraRotationChangedEvent>((ref e) => heard.Add($"rotation {e.NewRotation.Z:0}")));
        events.AddListener(new EventListener<CameraScreenSizeChangedEvent>((ref e) => heard.Add($"screen {e.NewScreenSize.X}")));

        camera.OrthographicSize = 5.000001f;
        o.Position += new Vector3(0.0005f, 0, 0);
        FrameLoop.RunFrame(0.02);
        Assert.Empty(heard);

        camera.OrthographicSize = 5.01f;
        o.Position += new Vector3(0.0006f, 0, 0);
        o.LocalEulerAngles = new Vector3(0, 0, 30);
        var (width, height) = (Screen.Width, Screen.Height);
        Screen.Resize(700, 800);
        FrameLoop.RunFrame(0.02);
        FrameLoop.RunFrame(0.02);
        Screen.Resize(width, height);
        Assert.Equal(["size 5 5.01", "position 0.0011", "rotation 30", "screen 700"], heard);
    }

    static SceneObject MakeCamera(string name)
    {
        var o = new SceneObject(name);
        o.Add<Camera>();
        o.Add<CameraTag>();
        return o;
    }
}
