using Core.Texts;
using Engine.Content;
using Engine.Drawing;
using Engine.Languages;
using Engine.Loop;
using Engine.UI;

namespace Game.Tests.Content;

/// <summary>Adds a feature by files alone, without changing any existing file.</summary>
public sealed class FeatureFolderTests : GameTest
{
    [Fact]
    public void A_feature_is_added_by_adding_files()
    {
        AddFile("strings/en.json", """{ "kite.title": "Kites" }""");
        AddFile("strings/tr.json", """{ "kite.title": "Uçurtmalar" }""");
        AddFile("settings.xml", """<ConfigDefaults><Entries><Item key="kite_enabled" value="1"/></Entries></ConfigDefaults>""");
        AddFile("variables/Int_Kites.xml", """<IntVariable defaultValue="3"/>""");
        AddFile("services/KiteService.xml", """<KiteService popup="features/kite/KitePopup" pages="features/*/KitePopup"/>""");
        AddFile("art.xml", """<SpriteAtlas texture="art/window.png"><Sprite name="kite" area="0 0 8 8"/></SpriteAtlas>""");
        AddFile("KitePopup.xml", """<Use template="ui/Popup" Title.text="@kite.title" Frame.sprite="features/kite/art/kite"/>""");
        StartWithFeature();

        Assert.True(Config.Get("kite_enabled", false));
        Assert.Equal(3, Variable.GetValue<int>("Int_Kites"));
        Assert.Equal("features/kite/KitePopup", Assert.Single(KiteService.Instance.Pages).Key);
        var popup = Assets.Load<SceneObject>(KiteService.Instance.Popup.Key).Clone();
        Assert.Same(Assets.Load<Sprite>("features/kite/art/kite"), popup.Find("Frame")!.Get<Image>()!.Sprite);
        Assert.Equal("Kites", popup.FindBelow("Title")!.Get<Text>()!.Value);
        Localization.Select(Localization.FindLocale("tr")!);
        Assert.Equal("Uçurtmalar", Loc.Get("kite.title"));
    }

    void AddFile(string path, string text)
    {
        string file = PathOf("more/features/kite/" + path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
    }

    void StartWithFeature()
    {
        StartAgain();
        ContentFiles.AddFolder(PathOf("more"));
        StartGame(Time.Provider);
    }

    public override void Dispose()
    {
        ContentFiles.RemoveFolder(PathOf("more"));
        base.Dispose();
    }

    public sealed class KiteService : Service<KiteService>
    {
        [Authored] public TemplateReference Popup { get; set; } = null!;

        [Authored] public List<TemplateReference> Pages { get; set; } = [];
    }
}
