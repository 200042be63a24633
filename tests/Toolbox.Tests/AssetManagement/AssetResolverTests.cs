using Engine.Content;
using Engine.Loop;

namespace Toolbox.Tests.AssetManagement;

public sealed class AssetResolverTests : StorageTest
{
    [Fact]
    public void An_asset_is_found_by_its_place()
    {
        Assert.Throws<InvalidOperationException>(() => AssetResolver.Instance);
        File.WriteAllText(PathOf("Door.xml"), "<Object/>");
        File.WriteAllText(PathOf("All.xml"), """<AssetResolver singletonInstance="true" assets="Door"/>""");
        App.ContentFolder = Folder;
        var resolver = Assets.Load<AssetResolver>("All");
        App.ContentFolder = "";

        var reference = new WeakAssetReferenceT<SceneObject>();
        Assert.Throws<KeyNotFoundException>(() => AssetResolver.Instance.Resolve(reference));
        reference.Id = 1;
        Assert.Same(resolver.Resolve(1), AssetResolver.Instance.Resolve(reference));
        Assert.Throws<InvalidCastException>(() => resolver.Resolve<AssetResolver>(1));
        Assert.Null(resolver.Resolve(2));
    }

    [Fact]
    public void What_ships_needs_no_download_and_what_nobody_knows_is_reported()
    {
        File.WriteAllText(PathOf("Door.xml"), "<Object/>");
        App.ContentFolder = Folder;
        Assert.True(AddressableUtility.AnyVersionCached(new TemplateReference("Door")));
        Assert.False(AddressableUtility.AnyVersionCached(new TemplateReference("Lost")));
        App.ContentFolder = "";
        Assert.Equal("[AddressableUtility] No resource locations found for asset reference Lost", Assert.Single(TakeProblems()));
    }
}
