using System.Numerics;
using Core.Economy;
using Core.Events;
using Core.Gameplay;
using Core.Lives;
using Core.Shop.Data;
using Core.Stats;
using Engine.Dynamics;
using Engine.Loop;

namespace Game.Tests.Gameplay.Attempts;

public sealed class AttemptTests : AttemptTest
{
    const string TwoCans = """
        {"Id": "Table_Rect", "Position": {"x": 0, "y": 3, "z": 0}},
        {"Id": "Can_2", "Position": {"x": -1, "y": 4, "z": 0}}, {"Id": "Can_2", "Position": {"x": 1, "y": 4, "z": 0}}
        """;

    [Fact]
    public void Clearing_the_last_toy_wins_the_level_and_its_coins()
    {
        Play(TwoCans);
        string session = LevelController.SessionId!;
        long coins = EconomyService.Instance.GetBalance(GameResourceType.Coin);
        Toys[0].FallOff();
        Assert.Equal((AttemptState.Playing, 1), (Controller.State, Controller.LevelObstaclesLeft));
        Toys[^1].FallOff();
        Assert.Equal(AttemptState.Won, Controller.State);
        Assert.Equal((25, session, 2), (Controller.LastReward, Controller.LastGameGuid, Controller.Level));
        Assert.Equal(coins + 25, EconomyService.Instance.GetBalance(GameResourceType.Coin));
        Assert.Null(LevelController.SessionId);
        Controller.GiveTripleReward();
        Assert.Equal(
            (75, coins + 75), (Controller.RewardGrantedThisWin, EconomyService.Instance.GetBalance(GameResourceType.Coin)));
    }

    [Fact]
    public void A_video_that_outlasts_the_level_still_doubles_its_coins()
    {
        Play(TwoCans);
        foreach (var toy in Toys) toy.FallOff();
        var (level, coins) = (Controller, EconomyService.Instance.GetBalance(GameResourceType.Coin));
        level.Owner.DestroyNow();
        level.GiveDoubleReward();
        Assert.Equal(coins + 25, EconomyService.Instance.GetBalance(GameResourceType.Coin));
    }

    [Fact]
    public void A_level_that_cannot_be_read_gives_way_to_the_spare_one()
    {
        Play("{");
        Assert.Equal((AttemptState.Playing, 1), (Controller.State, Controller.LevelNumber));
        Assert.NotEmpty(Toys);
        Assert.Contains(TakeProblems(), static line => line.Contains("00001 can't be read"));
    }

    [Fact]
    public void Without_moves_the_world_comes_to_rest_and_stands_still()
    {
        Play(TwoCans, moves: 1);
        Controller.NotifyMoveUsed(freeShot: true);
        Assert.Equal((AttemptState.Playing, 1), (Controller.State, Controller.MovesRemaining));
        Controller.NotifyMoveUsed(freeShot: false);
        RunSeconds(0.9);
        Assert.Equal(AttemptState.Settling, Controller.State);
        RunSeconds(0.2);
        Assert.Equal(AttemptState.OutOfMoves, Controller.State);
        Assert.True(Physics.IsSteppedByScript);
        TakeProblems();
    }

    [Fact]
    public void What_still_falls_can_win_the_level()
    {
        Play(TwoCans, moves: 1);
        Controller.NotifyMoveUsed(freeShot: false);
        RunSeconds(0.3);
        foreach (var toy in Toys) toy.FallOff();
        RunSeconds(3);
        Assert.Equal((AttemptState.Won, false), (Controller.State, Physics.IsSteppedByScript));
    }

    /// <summary>On so long a chain it swings for longer than the toy has to stand still.</summary>
    [Theory]
    [InlineData(4, AttemptState.Won)]
    [InlineData(2, AttemptState.OutOfMoves)]
    public void The_end_waits_for_a_wrecking_ball_only_if_it_will_hit_a_toy(float table, AttemptState end)
    {
        Play($$$"""
            {"Id": "Table_Rect", "Position": {"x": 0, "y": {{{table}}}, "z": 0}, "Custom": {"w": 2}},
            {"Id": "Can_2", "Position": {"x": 0, "y": {{{table + 1}}}, "z": 0}},
            {"Id": "WreckingBall", "Position": {"x": 0, "y": 42, "z": 0}, "Custom": {"rest": {"x": -4, "y": -36}, "ballScale": 2}}
            """, moves: 1);
        RunSeconds(1);
        Scenes.FindComponent<WreckingBall>()!.Release();
        Controller.NotifyMoveUsed(freeShot: false);
        RunSeconds(end == AttemptState.Won ? 8 : 1.1);
        Assert.Equal(end, Controller.State);
        TakeProblems();
    }

    [Fact]
    public void A_scene_that_closes_during_the_offer_of_more_moves_leaves_the_physics_running()
    {
        Play(TwoCans, moves: 1);
        RunOutOfMoves();
        Scenes.Load("Gameplay", SceneLoadMode.Alone);
        RunFrames(2);
        Assert.False(Physics.IsSteppedByScript);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]    // a late payment, while toys still fall
    public void More_moves_let_the_player_go_on(bool isOffered)
    {
        Play(TwoCans, moves: 1);
        if (isOffered) RunOutOfMoves();
        else Controller.NotifyMoveUsed(freeShot: false);
        LevelController.GrantBonusMoves(5, "rewarded", PaymentMethod.Ad);
        if (isOffered) Service.EventManager.SendEvent(new MovesPurchasedEvent(5, MovesGrantSource.Rewarded));
        RunFrames(1);
        Assert.Equal((AttemptState.Playing, 5, false), (Controller.State, Controller.MovesRemaining, Physics.IsSteppedByScript));
    }

    [Fact]
    public void Declining_them_loses_the_level_and_a_life()
    {
        Play(TwoCans, moves: 1);
        int lives = LifeService.Instance.Lives;
        RunOutOfMoves();
        Service.EventManager.SendEvent(new AddMovesFailedEvent());
        Assert.Equal((AttemptState.Lost, lives - 1, 1),
            (Controller.State, LifeService.Instance.Lives, Config.Get("consecutive_fails", 0)));
        Load(1);
        Assert.Equal(
            (AttemptState.Playing, false, 2), (Controller.State, Physics.IsSteppedByScript, StatsService.Instance.AttemptNumber));
    }

    [Fact]
    public void Of_two_loads_at_once_the_newer_one_stays()
    {
        Play(TwoCans);
        WriteLevel(2, """{"Id": "Box_2"}""");
        Controller.LoadLevelAsync(1).Forget();
        Controller.LoadLevelAsync(2).Forget();
        RunSeconds(0.5);
        Assert.Equal("Level_2", Assert.Single(Scenes.FindComponents<Level>()).Owner.Name);
        Controller.LoadLevelAsync(1).Forget();
        Controller.StopLevel();
        RunSeconds(0.5);
        Assert.Empty(Scenes.FindComponents<Level>());
    }

    [Fact]
    public void Free_moves_run_from_the_next_shot_on()
    {
        Play(TwoCans);
        Controller.GrantInfiniteMoves(5);
        RunSeconds(6);
        Assert.Equal((true, 1), (Controller.InfiniteMovesActive, Controller.InfiniteMovesRemaining01));
        Controller.NotifyMoveUsed(freeShot: false);
        RunSeconds(2.5);
        Assert.Equal(0.5f, Controller.InfiniteMovesRemaining01, 0.01f);
        Controller.PauseInfiniteMoves();
        RunSeconds(10);
        Controller.NotifyMoveUsed(freeShot: false);
        RunSeconds(2.4);
        Assert.True(Controller.InfiniteMovesActive);
        RunSeconds(0.2);
        Assert.Equal((false, 3), (Controller.InfiniteMovesActive, Controller.MovesRemaining));
    }

    [Fact]
    public void Free_moves_wait_while_another_window_has_the_focus()
    {
        Play(TwoCans);
        Controller.GrantInfiniteMoves(5);
        Controller.NotifyMoveUsed(freeShot: false);
        App.SetFocus(false);
        RunSeconds(10);
        App.SetFocus(true);
        Assert.Equal(1, Controller.InfiniteMovesRemaining01, 0.01f);
    }

    [Fact]
    public void Toys_that_never_come_to_rest_hold_the_end_up_for_a_while_only()
    {
        Play(TwoCans);
        Controller.MaxSettleTime = 5;
        while (Controller.MovesRemaining > 0) Controller.NotifyMoveUsed(freeShot: false);
        double start = Time.Now;
        while (Controller.State == AttemptState.Settling)
        {
            foreach (var toy in Toys) toy.Body!.AngularVelocity = new Vector3(0, 3, 0);
            RunFrames(1);
        }

        Assert.Equal(AttemptState.OutOfMoves, Controller.State);
        Assert.Equal(5, Time.Now - start, 0.1);
        TakeProblems();
    }

    [Theory]
    [InlineData("""
        {"Id": "Table_Rect", "Position": {"x": 0, "y": 3, "z": 0}, "Custom": {"w": 3, "moveX": {"min": -1, "max": 1, "speed": 1}}},
        {"Id": "Beam_6", "Position": {"x": 2, "y": 3.5, "z": 0}},
        {"Id": "Stone_2", "Position": {"x": -0.5, "y": 5, "z": 0}}
        """)]
    [InlineData("""
        {"Id": "Stone_1", "Position": {"x": 0, "y": 6, "z": 0}, "Custom": {"uid": "left"}},
        {"Id": "Stone_1", "Position": {"x": 3, "y": 6, "z": 0}, "Custom": {"uid": "right"}},
        {"Id": "TwoEndRope", "Position": {"x": 0, "y": 7, "z": 0}, "Custom": {"aId": "left", "aOff": {"y": 1}, "b": {"x": 0, "y": 2}}},
        {"Id": "TwoEndRope", "Position": {"x": 3, "y": 7, "z": 0}, "Custom": {"aId": "right", "aOff": {"y": 1}, "b": {"x": 0, "y": 2}}}
        """)]
    public void A_toy_that_sticks_out_over_a_moving_table_or_hangs_from_a_rope_is_at_rest(string toys)
    {
        Play(toys);
        Controller.MaxSettleTime = 15;
        RunSeconds(1);
        while (Controller.MovesRemaining > 0) Controller.NotifyMoveUsed(freeShot: false);
        double start = Time.Now;
        while (Controller.State == AttemptState.Settling)
        {
            foreach (var toy in Toys) toy.Body!.WakeUp();
            RunFrames(1);
        }

        Assert.Equal(2, Toys.Count(static toy => !toy.Completed));
        Assert.InRange(Time.Now - start, 0.9, 1.5);
        TakeProblems();
    }

    [Theory]
    [InlineData(false, 24, 0.6f)]
    [InlineData(true, 23, 0.51f)]
    public void In_the_lighter_game_all_falls_slower_and_slides_further(bool isLighter, float gravity, float tableFriction)
    {
        Config.Set("lighter_gameplay_01", isLighter);
        Play(TwoCans);
        Assert.Equal(-gravity, Physics.Gravity.Y, 0.001f);
        var top = Controller.CurrentLevel!.Owner.GetBelow<Table>()!.Owner.GetBelow<BoxCollider>()!;
        Assert.Equal(tableFriction, top.Material!.DynamicFriction, 0.001f);
    }

    [Fact]
    public void Leaving_reports_the_attempt_once()
    {
        Play(TwoCans);
        SentEvents.Take();
        Controller.NotifyLevelQuit();
        Controller.NotifyLevelQuit();
        Assert.Contains("\"end_reason\":\"quit\"", Assert.Single(SentEvents.Take(), static sent => sent.StartsWith("level_end")));
        Assert.Equal(AttemptState.Lost, Controller.State);
        Controller.StopLevel();
        Assert.Equal((AttemptState.None, false), (Controller.State, Physics.IsSteppedByScript));
    }

    void RunOutOfMoves()
    {
        while (Controller.MovesRemaining > 0) Controller.NotifyMoveUsed(freeShot: false);
        RunSeconds(2.5);
        Assert.Equal(AttemptState.OutOfMoves, Controller.State);
        Assert.Contains("Out of moves with no UIController", Assert.Single(TakeProblems()));
    }
}
