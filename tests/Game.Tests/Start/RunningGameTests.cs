using Desktop.Start;
using Engine.Loop;
using Foundation.Tests;

namespace Game.Tests.Start;

public sealed class RunningGameTests : StorageTest
{
    [Fact]
    public void A_second_start_hands_its_link_to_the_game_that_runs_with_the_same_data()
    {
        const string Link = "https://links.topplebeach.example/VVPe/ağaç";
        string opened = "";
        App.LinkOpened += link => opened = link;
        using var game = RunningGame.Listen(PathOf("data"));

        // A busy machine may need several tries.
        Patience.Until(() => opened.Length > 0, () =>
        {
            RunningGame.TryReach(PathOf("data"), Link);
            RunFrames(1);
        });

        Assert.Equal(Link, opened);
    }

    /// <summary>Whoever quits and starts again at once would otherwise be told that the game runs, and see none.</summary>
    [Fact]
    public async Task A_start_waits_for_the_game_that_is_just_ending()
    {
        var ending = DataFolderLock.TryTake(PathOf("data"))!;
        var next = Task.Run(() => RunningGame.TakeFolder(PathOf("data"), ""));
        ending.Dispose();
        (await next)!.Dispose();
    }
}
