using Core.UI;
using Engine.Content;

namespace Game.Tests.UI;

public sealed class ProfilePicturesTests : GameTest
{
    [Theory]
    [InlineData("3 5 1", "3 5 1")]
    [InlineData("3 3 3", "3 4 5")]
    [InlineData("7 15 0", "7 0 1")]                            // other players' indexes wrap around
    [InlineData("0 0 0 0 0 0 0 0 0", "0 1 2 3 4 5 6 7 7")]     // more players than avatars
    public void Players_side_by_side_look_different(string icons, string shown)
    {
        Assets.Load<SceneObject>("features/profile/Pictures").Clone();
        var distinct = AssetResourceManager.DistinctIcons(icons.Split(' ').Select(int.Parse));
        Assert.Equal(shown, string.Join(' ', distinct));
    }
}
