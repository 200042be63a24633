using System.Numerics;
using Core;
using Core.Gameplay;
using Engine.Input;
using Engine.Loop;
using Engine.UI.Events;
using Foundation.Promises.Extensions;

namespace Driver;

/// <summary>Loading, winning and losing a level. All first wait for one that can be played.</summary>
static class LevelCommands
{
    /// <summary>The window is searched for empty sky on a grid with this many cells per side.</summary>
    const int SkyGrid = 12;

    /// <summary>An introduction ignores the taps of its first moments.</summary>
    const float ReadingSeconds = 0.5f;

    public static AttemptState State => LevelController.Instance != null ? LevelController.Instance.State : AttemptState.None;

    static bool IsIntroducing => UIController.Instance != null && UIController.Instance.IntroductionUI.IsShown;

    static bool IsBeingPlayed => !IsIntroducing && State is AttemptState.Playing or AttemptState.Settling;

    [Command("load heaviest level", "the one with the most toys takes the place of the open one")]
    static void LoadHeaviest(Session session)
    {
        session.RunUntil(() => IsBeingPlayed, seconds: 10);
        LevelController.Instance!.LoadLevelAsync(HeaviestLevel.Find()).Forget();
        session.RunFrames(2);
        session.RunUntil(CanShoot, seconds: 10);
    }

    [Command("play SECONDS", "plays the level, and fails unless it is won in that time")]
    public static void Play(Session session, float seconds)
    {
        var player = new LevelPlayer();
        PlayToEnd(session, seconds, () =>
        {
            player.Play();
            session.RunFrame();
        });
        ExpectWin(session);
    }

    public static void ExpectWin(Session session)
    {
        if (State != AttemptState.Won) throw session.Failure("the level isn't won");
        if (LevelWatch.Toys.Count > 0) throw session.Failure($"the level is won, and {LevelWatch.Toys.Count} toys are left");
    }

    [Command("lose SECONDS", "wastes the balls, and fails unless they run out in that time")]
    public static void Lose(Session session, float seconds)
    {
        PlayToEnd(session, seconds, () =>
        {
            if (CanShoot() && FindEmptySky() is { } place) InputCommands.Tap(session, place);
            else session.RunFrame();
        });
        if (State is not (AttemptState.OutOfMoves or AttemptState.Lost)) throw session.Failure("the level isn't lost");
    }

    static void PlayToEnd(Session session, float seconds, Action step)
    {
        int lastFrame = Time.Frame + Session.FramesIn(seconds);
        while (!IsBeingPlayed)
        {
            if (!session.TryRunUntil(() => IsBeingPlayed || IsIntroducing, seconds))
                throw session.Failure("no level is being played");
            if (IsIntroducing) ReadIntroduction(session);
        }

        while (Time.Frame < lastFrame && !LevelPlayer.IsOver) step();
    }

    static void ReadIntroduction(Session session)
    {
        session.RunSeconds(ReadingSeconds);
        InputCommands.Tap(session, "Introduction/DismissButton");
        if (!session.TryRunUntil(() => !IsIntroducing, 1)) throw session.Failure("the introduction doesn't close");
    }

    static bool CanShoot() => State == AttemptState.Playing && BallController.Instance != null && BallController.Instance.CanShoot;

    /// <summary>The place furthest from all toys at which a tap is a shot.</summary>
    static Vector2? FindEmptySky()
    {
        var camera = LevelController.Instance!.GameplayCamera;
        if (camera == null) return null;
        var toys = new List<Vector2>();
        foreach (var toy in Obstacle.Alive) toys.Add(camera.WorldToScreen(toy.Owner.Position).AsVector2());
        var places =
            from column in Enumerable.Range(1, SkyGrid - 1)
            from row in Enumerable.Range(1, SkyGrid - 1)
            let place = new Vector2(column, row) / SkyGrid * Screen.Size
            where BallController.Instance!.IsTapInShootableArea(place) && TouchTest.Find(place) == null
            orderby toys.Select(toy => Vector2.Distance(toy, place)).DefaultIfEmpty().Min() descending
            select (Vector2?)place;
        return places.FirstOrDefault();
    }
}
