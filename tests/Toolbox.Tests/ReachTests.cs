namespace Toolbox.Tests;

public sealed class ReachTests
{
    /// <summary>One a line: what completes the interface of its class, and is kept though nobody needs it today.</summary>
    const string KeptMembers = "tests/Toolbox.Tests/kept-members.txt";

    static string Project => Path.GetDirectoryName(ShippedContent.Folder)!;

    [Fact]
    public void What_the_game_never_uses_is_in_the_toolbox()
    {
        var unreached = Reach.FindUnreached(AppContext.BaseDirectory, ShippedContent.Folder).Order().ToList();
        Assert.True(unreached.Count == 0, "Move these to src/Toolbox, or use them:\n" + string.Join('\n', unreached));
    }

    [Fact]
    public void Every_member_is_used_or_kept_on_purpose()
    {
        var uncalled = Callers.FindUncalled(AppContext.BaseDirectory, Project)
            .Except(File.ReadLines(Path.Combine(Project, KeptMembers))).Order(StringComparer.Ordinal).ToList();
        Assert.True(uncalled.Count == 0, "Nothing uses these. Remove them:\n" + string.Join('\n', uncalled));
    }
}
