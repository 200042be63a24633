using Engine.Content;
using Engine.Loop;

namespace Toolbox.Tests.Settings;

public sealed class ConfigModifierTests : RuntimeTest
{
    [Theory]
    [InlineData("", "off", true)]
    [InlineData("big", "on", true)]
    [InlineData("none", "on", false)]
    public void A_scene_is_set_up_by_settings_of_its_own_or_others(string size, string expected, bool isActive)
    {
        File.WriteAllText(PathOf("Scene.xml"), $"""
            <Object>
              <KeyValueListRepository values="mode: {(size == "" ? "off" : "on")}{(size == "" ? "" : ", size: " + size)}"/>
              <ObjectActiveConfigModifier component="Door" configKey="size" defaultValue="true" variants="none: false, big: true"/>
              <Object name="Door"/>
            </Object>
            """);
        App.ContentFolder = Folder;
        Config.Set("mode", "other");
        var scene = Assets.Load<SceneObject>("Scene").Clone();
        FrameLoop.RunFrame(0.02);
        App.ContentFolder = "";
        Assert.Equal((expected, isActive), (Config.Get<string>("mode"), scene.Find("Door")!.ActiveSelf));
    }
}
