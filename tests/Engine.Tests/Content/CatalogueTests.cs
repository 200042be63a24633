/*
 * Asks the catalogue for assets by address or by pack label and checks when and how the requests
 * are answered. The constructor writes two assets and settings with two packs, one of which has no
 * folder on disk, and only then connects the content module. Requests return handles that are
 * finished by the next frame or by waiting. An asset stays the same object for as long as a handle
 * or a plain reference holds it.
 */
using Engine.Content;
using Engine.Objects;

namespace Engine.Tests.Content;

public sealed class CatalogueTests : ContentTest
{
    public CatalogueTests()
    {
        Write("race/Screen.xml", "<Object><SampleLabel text=\"race\"/></Object>");
        Write("race/Button.xml", "<Object/>");
        Write("project.xml", """
            <ProjectSettings>
              <Packs><Item label="race_pack" folder="race" version="2"/><Item label="lost_pack" folder="lost"/></Packs>
            </ProjectSettings>
            """);
        ContentModule.Connect();
    }

    [Fact]
    public void A_request_is_answered_in_the_next_frame_or_when_waited_for()
    {
        var later = Catalogue.Load<SceneObject>("race/Screen");
        var now = Catalogue.Load<SceneObject>("race/Button");
        // Waiting for the second request must not finish the first, which is answered only by the
        // next frame.
        Assert.Equal("Button", now.WaitForResult()!.Name);
        Assert.Equal((false, AssetStatus.None), (later.IsDone, later.Status));
        RunFrames(1);
        Assert.Equal((true, AssetStatus.Succeeded, "Screen"), (later.IsDone, later.Status, later.Result!.Name));
        // Releasing ends the handle's use: it is no longer valid and gives null even though the
        // request had succeeded.
        later.Release();
        Assert.Equal((false, null), (later.IsValid, later.Result));
    }

    [Fact]
    public void Packs_are_local_and_list_their_assets_by_label()
    {
        // A label gives the addresses in its pack, Button before Screen although Screen was
        // written first. An address gives itself, and an unknown key an empty list rather than a
        // failure.
        Assert.Equal(["race/Button", "race/Screen"], Catalogue.Locate("race_pack").WaitForResult());
        Assert.Equal(["race/Screen"], Catalogue.Locate("race/Screen").WaitForResult());
        Assert.Empty(Catalogue.Locate("nothing").WaitForResult()!);
        Assert.Equal((2, true, false), (Catalogue.Packs[0].Version, Catalogue.Packs[0].IsLocal, Catalogue.Packs[1].IsLocal));
        // The two files have 43 and 9 characters, together more than 40.
        Assert.True(Catalogue.Packs[0].Size > 40);

        var size = Catalogue.GetDownloadSize("race_pack");
        size.WaitForCompletion();
        // A local pack has nothing left to download, so the size is 0 and the request still
        // succeeds.
        Assert.Equal((AssetStatus.Succeeded, 0), (size.Status, size.Result));
    }

    [Theory]
    [InlineData("lost_pack")]
    [InlineData("race/Nothing")]
    [InlineData("")]
    [InlineData("../outside")]
    public void What_is_not_there_fails_and_says_so(string key)
    {
        AssetHandle[] handles = [Catalogue.Download(key), Catalogue.GetDownloadSize(key), Catalogue.Load<SceneObject>(key),
            Catalogue.Instantiate(key)];
        // Bad keys don't throw when asked for. The failure arrives with the next frame, as a
        // status and an error on the handle.
        RunFrames(1);
        Assert.All(handles, static h => Assert.Equal((AssetStatus.Failed, true), (h.Status, h.Error != null)));
    }

    [Fact]
    public void An_instance_hangs_under_its_parent_and_keeps_its_template()
    {
        var parent = new SceneObject("screens");
        var reference = new TemplateReference("race/Screen");
        var instance = reference.Instantiate(parent).WaitForResult()!;
        var template = reference.Load().WaitForResult();
        Assert.Same(parent, instance.Parent);

        // Neither the instance's handle nor the template's was released, so the template must
        // survive this and be found again.
        Catalogue.ReleaseUnused();
        var again = reference.Load();
        Assert.Same(template, again.WaitForResult());
    }

    [Fact]
    public void As_long_as_somebody_has_an_asset_there_is_only_one_of_it()
    {
        var kept = Catalogue.Load<SceneObject>("race/Screen").WaitForResult();
        // Giving up this request must not take the asset from the first handle, which is still
        // held.
        Catalogue.Load<SceneObject>("race/Screen").Release(); // before it was answered
        Catalogue.ReleaseUnused();
        Assert.Same(kept, Assets.Load<SceneObject>("race/Screen"));

        var released = Catalogue.Load<SceneObject>("race/Button");
        var stillKnown = released.WaitForResult();
        released.Release();
        Catalogue.ReleaseUnused();
        // The only handle was released, but the variable still refers to the asset, so loading
        // must return that object and not a second one.
        Assert.Same(stillKnown, Catalogue.Load<SceneObject>("race/Button").WaitForResult());
    }

    [Fact]
    public void Requests_can_be_led_elsewhere()
    {
        Catalogue.AddressTransform = static key => key.Replace("remote/", "race/");
        // The key becomes "race/Screen" before it is looked up.
        Assert.Equal("Screen", Catalogue.Load<SceneObject>("remote/Screen").WaitForResult()!.Name);
    }
}
