using Engine.Content;
using Engine.Loop;
using Foundation.Async;

namespace Toolbox.Tests.Services;

public sealed class DependencyContainerTests : StorageTest
{
    static DependencyContainer Shop => DependencyContainer.GetOrCreate("Shop");

    [Fact]
    public void A_scene_makes_its_objects_known_by_name()
    {
        App.ContentFolder = Folder;
        File.WriteAllText(PathOf("Shop.xml"), "<DependencyContainerSO/>");
        File.WriteAllText(PathOf("Template.xml"), """
            <Object>
              <DependencyBinder container="Shop" dependencyName="door" dependency="Door"/>
              <Object name="Door"/>
            </Object>
            """);
        var scene = Assets.Load<SceneObject>("Template").Clone();
        App.ContentFolder = "";

        Assert.Same(scene.Find("Door"), Shop.Resolve<SceneObject>("door"));
        Assert.EndsWith("is not of type System.String",
            Assert.Throws<InvalidOperationException>(() => Shop.Resolve<string>("door")).Message);
        Shop.Bind("door", scene.Find("Door")!);
        Assert.EndsWith("Trying to add (x), but it already contains (Door (SceneObject))",
            Assert.Throws<InvalidOperationException>(() => Shop.Bind("door", "x")).Message);
    }

    [Fact]
    public void What_is_gone_is_reported_yet_returned()
    {
        Assert.False(Shop.TryResolve<SceneObject>(out _));
        var door = new SceneObject("Door");
        Shop.Bind(door);
        door.DestroyNow();
        Assert.Same(door, Shop.Resolve<SceneObject>());
        Assert.Equal("Dependency of type Engine.Objects.SceneObject is destroyed!", Assert.Single(TakeProblems()));
        Shop.Dispose();
        Assert.Throws<InvalidOperationException>(() => Shop.Resolve<SceneObject>());
    }

    [Fact]
    public void Copies_of_a_named_asset_share_what_the_first_one_holds()
    {
        var first = DataAsset.Create<AsyncLockAsset>("Popups");
        var copy = DataAsset.Create<AsyncLockAsset>("Popups");
        Assert.Same(first.Lock, copy.Lock);
        Assert.NotSame(first.Lock, DataAsset.Create<AsyncLockAsset>("Others").Lock);
        Assert.Equal("No instance of AsyncLockAsset found with name 'x'.",
            Assert.Throws<KeyNotFoundException>(() => AsyncLockAsset.GetInstance("x")).Message);
    }
}
