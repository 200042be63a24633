using Core.Gameplay;
using Engine.Audio;
using Engine.Drawing;

namespace Game.Tests.World.Cameras;

public sealed class SceneSwitchTests : GameTest
{
    [Fact]
    public void While_a_level_is_open_the_menu_is_out_of_sight()
    {
        AudioMixer.Connect(openDevice: false);
        var menuCamera = new SceneObject("MenuCamera") { Tag = Camera.MainTag };
        menuCamera.Add<Camera>();
        var lostCamera = new SceneObject("LostCamera") { Tag = Camera.MainTag };
        lostCamera.Add<Camera>();
        var hidden = new SceneObject("Hidden");
        hidden.Add<DisableOnGameplay>();

        Scenes.Load("Gameplay");
        RunFrames(3);
        Assert.Equal((false, false), (menuCamera.ActiveSelf, hidden.ActiveSelf));
        Assert.Equal("Gameplay", Camera.Main!.Owner.Scene!.Name);
        Assert.Single(Scenes.FindComponents<CameraShake>());

        lostCamera.Destroy();
        Scenes.Unload("Gameplay");
        RunFrames(3);
        Assert.Equal((true, true), (menuCamera.ActiveSelf, hidden.ActiveSelf));
    }
}
