using Core.Gameplay;
using Core.UI;
using DorvoBrumo.Ads;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Tests;

namespace Game.Tests.UI;

/// <summary>Base of tests with the real popups of a level that goes badly.</summary>
public abstract class LosingTest : HubTest
{
    protected LosingTest() => AppLovinMaxService.Instance.RewardedStubEnabled = ObstacleTutorialController.IsMuted = true;

    protected static LevelController Level => LevelController.Instance!;

    protected static IntVariable Coins => Saved("Int_Coin");

    protected static IntVariable Lives => Saved("Int_LivesCount");

    protected static IntVariable Saved(string name) => Variable.Get<IntVariable>(name);

    protected static void StartLevel(int number = 4)
    {
        CurrentLevel.Value = number;
        Hub.StartLevel(isFromLevel: false, showLoadingScreen: false);
        RunUntil(AttemptState.Playing);
    }

    protected static void RunOutOfBalls(double thenSeconds = 0.6)
    {
        while (Level.MovesRemaining > 0) Level.NotifyMoveUsed(freeShot: false);
        RunUntil(AttemptState.OutOfMoves);
        RunSeconds(thenSeconds);
    }

    protected static SceneObject Part(ScreenSlot screen, string name) => screen.Existing!.FindBelow(name)!;

    protected static string TextOf(ScreenSlot screen, string name) => Part(screen, name).GetBelow<Text>()!.Value;

    protected static void Click(ScreenSlot screen, string button) => Part(screen, button).Get<Button>()!.Click();

    /// <summary>The disk takes saves again, and enough time passes for the purchases that have waited for it.</summary>
    /// <param name="disk">From <see cref="StorageTest.FillDisk"/>.</param>
    protected void MakeRoom(string disk)
    {
        Directory.Delete(disk);
        for (int i = 0; i < 10; i++)
        {
            MoveClock(TimeSpan.FromSeconds(5));
            AwaitDelivery();
        }
    }

    /// <summary>The simulated video ends, and its cover goes.</summary>
    protected void FinishVideo()
    {
        if (Scenes.FindComponent<RewardedAdStubView>() is var video && video != null) video.Close(rewarded: true);
        RunFrames(3);
        MoveClock(TimeSpan.FromSeconds(UIController.FullScreenProgressHideDelay + 0.1));
        RunSeconds(0.2); // the cover fades
    }

    static void RunUntil(AttemptState state)
    {
        for (int i = 0; i < 1200 && (LevelController.Instance == null || Level.State != state); i++) RunFrames(1);
        Assert.Equal(state, Level.State);
    }
}
