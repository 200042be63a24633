using Core.LiveOps;
using Core.UI;
using Engine.Input;
using Engine.UI;
using Foundation.Promises;

namespace Game.Tests.UI;

public sealed class LevelWinCollectTests : HubTest
{
    public LevelWinCollectTests() => PlayerInput.Connect();

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_click_on_the_level_button_cuts_short_what_flies_after_a_win(bool blocksInput)
    {
        EventCollectButtons.Register(new Button(blocksInput));
        MainSequenceService.Instance.ExitInitialPhase();
        RewardCoinCollector.PendingReward = 25;
        Hub.PlayCoins(asSequence: true);
        RunSeconds(0.5);
        Assert.True(MainSequenceService.Instance.IsExecuting);

        var button = Rect.Of(Hub.MainUI.GetBelow<LevelStartButton>()!.Owner)!;
        var place = button.ToScreen(button.Area.Center);
        Finger.Press(place.X, place.Y).Lift();
        RunFrames(10);
        Assert.False(MainSequenceService.Instance.IsExecuting || RewardCoinCollector.Instance!.IsPlaying);
        Assert.Equal(!blocksInput, Hub.PlayPopup.IsShown);
    }

    sealed class Button(bool blocksInput) : IEventCollectButton
    {
        public bool WillBlockInput() => blocksInput;

        public Promise PlayLevelWinCollectAsync() => LevelWinCollectSequence.WatchAsync(Promise.Wait(5));
    }
}
