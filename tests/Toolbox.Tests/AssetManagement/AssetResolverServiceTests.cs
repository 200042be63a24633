using Engine.Content;
using Engine.Loop;

namespace Toolbox.Tests.AssetManagement;

public sealed class AssetResolverServiceTests : RuntimeTest
{
    readonly AssetResolverService m_service = DataAsset.Create<AssetResolverService>();

    public AssetResolverServiceTests()
    {
        App.ContentFolder = PathOf("content");
        Directory.CreateDirectory(App.ContentFolder);
        File.WriteAllText(PathOf("content/Door.xml"), "<Object name=\"Door\"/>");
        m_service.Entries =
        [
            new AssetResolverEntry { Key = "door", Reference = new AssetReference<EngineObject>("Door") },
            new AssetResolverEntry { Key = "lost", Reference = new AssetReference<EngineObject>("Lost") },
        ];
        m_service.OnCreate();
    }

    [Fact]
    public void An_asset_is_loaded_once_for_all_who_ask()
    {
        var found = new List<SceneObject>();
        m_service.RunIfReady<SceneObject>("door", found.Add);
        Take().Forget();
        Take().Forget();
        Assert.Empty(found);
        RunFrames(3);
        Assert.Equal(2, found.Count);
        Assert.Same(found[0], found[1]);
        Assert.Throws<InvalidCastException>(() => m_service.TryGetAsset<AssetResolverService>("door", out _));

        m_service.UnloadAssetAsync("door").Forget();
        RunFrames(3);
        Assert.False(m_service.IsAssetReady("door"));

        async Promise Take() => found.Add(await m_service.GetAssetAsync<SceneObject>("door"));
    }

    [Fact]
    public void Of_several_entries_of_one_key_the_last_one_counts()
    {
        var service = DataAsset.Create<AssetResolverService>();
        string[] keys = ["a", "", "a"];
        service.Entries = [.. keys.Select(key => new AssetResolverEntry { Key = key })];
        var last = service.Entries[2];
        service.OnCreate();
        Assert.Same(last, Assert.Single(service.Entries));
        Assert.Equal(
            ["[AssetResolverService] Removed entry with empty key at index 1", "[AssetResolverService] Duplicate key found: a"],
            TakeProblems());
    }

    [Fact]
    public void A_missing_asset_fails_whoever_waits_for_it()
    {
        m_service.LoadAssetAsync("lost").Forget();
        RunFrames(3);
        Assert.Contains("Failed to load asset with key lost", Assert.Single(TakeProblems()));
    }
}
