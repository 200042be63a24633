using Core.LiveOps;
using Foundation.Promises;

namespace Game.Tests.LiveOps;

public sealed class EventCollectTests : GameTest
{
    [Fact]
    public void A_button_that_fails_on_its_way_doesnt_end_the_wait_for_the_others()
    {
        EventCollectButtons.Register(new Button(seconds: 1, fails: false));
        EventCollectButtons.Register(new Button(seconds: 0.1f, fails: true));
        var collects = new List<Promise>();
        EventCollectButtons.CollectLevelWinPromises(collects);
        var all = Promise.WhenAll(collects);

        RunFrames(30);
        Assert.False(all.IsCompleted);
        Assert.Contains("Stuck", Assert.Single(TakeProblems()));
        RunFrames(40);
        Assert.True(all.IsCompleted);
    }

    sealed class Button(float seconds, bool fails) : IEventCollectButton
    {
        public bool WillBlockInput() => false;

        public async Promise PlayLevelWinCollectAsync()
        {
            await Promise.Wait(seconds);
            if (fails) throw new InvalidOperationException("Stuck");
        }
    }
}
