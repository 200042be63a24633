namespace Toolbox.Tests;

public sealed class ReachTests
{
    /// <summary>What content can name stays complete, so that nobody finds half a family of motions, variables or shapes.</summary>
    static readonly string[] s_families =
    [
        "Engine.Animation.", "Engine.Drawing.", "Engine.Dynamics.", "Foundation.Promises.", "Foundation.Tweening.",
    ];

    static readonly string[] s_exceptions =
    [
        "Engine.Content.ContentCheck", "Engine.Languages.StringCheck", "Engine.Loop.ManualTimeProvider",   // for tests and tools
        "Foundation.ActionResponse", "Foundation.EventListener`1",
        "Foundation.LongVariable", "Foundation.ObjectVariable", "Foundation.StringVariable",
    ];

    [Fact]
    public void What_the_game_never_uses_is_in_the_toolbox()
    {
        var unreached = Reach.FindUnreached(AppContext.BaseDirectory, ShippedContent.Folder).Except(s_exceptions)
            .Where(name => !s_families.Any(name.StartsWith)).Order().ToList();
        Assert.True(unreached.Count == 0, "Move these to src/Toolbox, or use them:\n" + string.Join('\n', unreached));
    }
}
