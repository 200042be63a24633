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
}
