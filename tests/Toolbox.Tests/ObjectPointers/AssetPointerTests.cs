/*
 * Sets a value through one pointer asset and reads it through another of the same name, so the
 * name decides what is shared.
 */
namespace Toolbox.Tests.ObjectPointers;

public sealed class AssetPointerTests : RuntimeTest
{
    [Fact]
    public void Assets_of_one_name_lend_the_same_object_until_it_is_gone()
    {
        var target = new SceneObject("Target");
        DataAsset.Create<AssetPointerSO>("Coins").SetValue(target);
        var pointer = DataAsset.Create<AssetPointerSO>("Coins");
        Assert.Same(target, pointer.GetValue<SceneObject>());
        Assert.Equal("Value is not Foundation.PoolObject. (Engine.Objects.SceneObject) (Coins)",
            Assert.Throws<InvalidCastException>(pointer.GetValue<PoolObject>).Message);
        // A destroyed target counts as null and gives a different exception from a target of the
        // wrong type.
        target.Destroy();
        Assert.Equal("Value is null (Coins)", Assert.Throws<InvalidOperationException>(pointer.GetValue<SceneObject>).Message);
    }
}
