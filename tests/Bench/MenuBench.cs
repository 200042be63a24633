using System.Diagnostics;
using Core;
using Core.Gameplay;
using Core.UI;
using Driver;
using Engine.Objects;
using Engine.UI;
using Foundation;

namespace Bench;

/// <summary>The logic of the menu at rest, and the longest frames on the way from one level to the next.</summary>
static class MenuBench
{
    const int QuietFrames = 1800, Levels = 4;

    static UIController Hub => UIController.Instance!;

    public static void Run()
    {
        QuietGame.Start();
        Canvases.Connect();
        ObstacleTutorialController.IsMuted = true;
        PlayerLevel.Value = 2;
        Scenes.Load(Splash.SceneName, SceneLoadMode.Alone);
        QuietGame.RunSeconds(10);
        Samples.Take(QuietFrames, static () => QuietGame.RunFrames(1)).Print("quiet frame");

        Hub.StartLevel(isFromLevel: false, showLoadingScreen: true);
        LongestFrameUntil(IsPlaying);
        for (int i = 0; i < Levels; i++) MeasureWin();
    }

    static void MeasureWin()
    {
        var player = new LevelPlayer();
        while (!LevelPlayer.IsOver)
        {
            player.Play();
            QuietGame.RunFrames(1);
        }

        double cheer = LongestFrameUntil(static () => Hub.LevelSuccessUI.IsShown);
        QuietGame.RunSeconds(3);
        Hub.OnSuccessContinueClicked();
        double popup = LongestFrameUntil(static () => Hub.PlayPopup.IsShown);
        QuietGame.RunSeconds(1);
        long start = Stopwatch.GetTimestamp();
        Hub.PlayPopup.Get<PlayPopup>()!.StartGame();
        double load = Math.Max(Stopwatch.GetElapsedTime(start).TotalMilliseconds, LongestFrameUntil(IsPlaying));
        Console.WriteLine(
            $"longest frame, ms: {cheer:0.0} to the success popup, {popup:0.0} to the play popup, {load:0.0} to the level");
    }

    static bool IsPlaying() =>
        !LoadingScreen.IsVisible && LevelController.Instance != null && LevelController.Instance.State == AttemptState.Playing;

    static double LongestFrameUntil(Func<bool> isThere)
    {
        double longest = 0;
        for (int frames = 0; !isThere(); frames++)
        {
            if (frames > QuietFrames) throw new InvalidOperationException("The game doesn't go on.");
            longest = Math.Max(longest, TimeFrame());
        }

        return longest;
    }

    static double TimeFrame()
    {
        long start = Stopwatch.GetTimestamp();
        QuietGame.RunFrames(1);
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}
