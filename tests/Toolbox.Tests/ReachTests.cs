namespace Toolbox.Tests;

public sealed class ReachTests
{
    [Fact]
    public void What_the_game_never_uses_is_in_the_toolbox()
    {
        var unreached = Reach.FindUnreached(AppContext.BaseDirectory, ShippedContent.Folder).Order().ToList();
        Assert.True(unreached.Count == 0, "Move these to src/Toolbox, or use them:\n" + string.Join('\n', unreached));
    }
}
