using System.Numerics;
using Core.Gameplay;
using Engine.Dynamics;
using Engine.Input;

namespace Game.Tests.World.Stages;

public sealed class StageTests : AttemptTest
{
    [Theory]
    [InlineData("Wagon", true)]
    [InlineData("Wagon", true, 4480)] // shows all stages at once
    [InlineData("Table_Rect", false)]
    public void Cleared_stages_make_room_for_the_next_until_the_last_one_wins(string table, bool isChained, int screenWidth = 1080)
    {
        Screen.Resize(screenWidth, 1920);
        Play(string.Join(", ", Enumerable.Range(1, 3).Select(stage => Stage(table, stage))));
        RunSeconds(2);
        var chains = Scenes.FindComponents<WagonChain>();
        Assert.Equal(isChained ? 2 : 0, chains.Count);
        var changes = new List<(int, int)>();
        Controller.StageChanged += (stage, count) => changes.Add((stage, count));
        for (int stage = 1; stage <= 3; stage++)
        {
            Assert.Equal((AttemptState.Playing, stage, 2),
                (Controller.State, Controller.CurrentStage, Controller.CurrentStageObstaclesLeft));
            Assert.Equal(Vector3.Zero, Controller.CurrentStageRoot!.Position);
            var toys = Controller.CurrentStageRoot.GetAllBelow<Obstacle>();
            Assert.All(toys, static toy => Assert.Equal(0, Vector3.Distance(toy.Body!.Velocity, Vector3.Zero), 0.1f));
            Assert.Equal([4, 6], toys.Select(static toy => (int)MathF.Round(toy.Owner.Position.Y)));
            foreach (var toy in toys) toy.FallOff();
            Assert.Equal(stage < 3, Controller.IsStageTransitionRunning);
            RunSeconds(2);
        }

        Assert.Equal([(2, 3), (3, 3)], changes);
        Assert.Equal(AttemptState.Won, Controller.State);
    }

    [Theory]
    [InlineData(1080, false)]
    [InlineData(4480, true)]
    public void All_stages_pass_the_camera_before_the_first_shot_and_stay_as_far_as_they_are_seen(int screenWidth, bool isLastSeen)
    {
        Screen.Resize(screenWidth, 1920);
        var shown = new List<int>();
        WriteLevel(2, $"{Stage("Wagon", 1)}, {Stage("Wagon", 2)}, {Stage("Wagon", 3)}");
        Play(Stage("Wagon", 1));
        Controller.StagePreviewed += (stage, _) => shown.Add(stage);
        Controller.LoadLevelAsync(2).Forget();
        RunSeconds(0.3);
        Assert.Equal((AttemptState.Loading, true), (Controller.State, Controller.IsStagePreviewRunning));
        Assert.Equal(Vector3.Zero, Controller.CurrentLevel!.StageRoot(2).Position);
        RunSeconds(1.5);
        Assert.Equal([3, 2, 1], shown);
        Assert.Equal((AttemptState.Playing, false), (Controller.State, Controller.IsStagePreviewRunning));
        Assert.Equal([true, true, isLastSeen],
            Enumerable.Range(0, 3).Select(static i => Controller.CurrentLevel!.StageRoot(i).ActiveSelf));
        Assert.Equal(Controller.CurrentLevel!.StageRoot(1), Level.HeldStage);
        Assert.Equal(isLastSeen, Level.IsHeld(Controller.CurrentLevel.StageRoot(2)));
    }

    /// <summary>Its tables would go on without the toys, which are held until their turn.</summary>
    [Theory]
    [InlineData(8000)]
    [InlineData(1080)] // gets wider in the middle of the level
    public void A_stage_that_waited_in_sight_still_waits_when_the_window_gets_narrower(int screenWidth)
    {
        Screen.Resize(screenWidth, 1920);
        Play(string.Join(", ", Enumerable.Range(1, 4).Select(static stage => Stage("Wagon", stage))));
        RunSeconds(2);
        Screen.Resize(8000, 1920);
        RunSeconds(0.1);
        var last = Controller.CurrentLevel!.StageRoot(3);
        Assert.True(Level.IsHeld(last));
        Screen.Resize(1080, 1920);
        foreach (var toy in Controller.CurrentStageRoot!.GetAllBelow<Obstacle>()) toy.FallOff();
        RunSeconds(3);
        Assert.Equal((2, AttemptState.Playing, true), (Controller.CurrentStage, Controller.State, Level.IsHeld(last)));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)] // waits in sight
    public void A_ball_that_lies_on_a_wagon_goes_with_it(int stage)
    {
        Screen.Resize(4480, 1920);
        Play($"{Stage("Wagon", 1)}, {Stage("Wagon", 2)}");
        RunSeconds(2);
        var ball = BallController.Instance!.LoadedBallRb!;
        Assert.True(BallController.Instance.LaunchCurrentBall(new Vector3(0, 9, 0)));
        var wagon = Controller.CurrentLevel!.StageRoot(stage);
        var (place, start) = (new Vector3(-2, 3.4f, 0), wagon.Position);
        (ball.Owner.Position, ball.Velocity, ball.AngularVelocity) = (start + place, Vector3.Zero, Vector3.Zero);
        RunSeconds(0.5);
        foreach (var toy in Controller.CurrentStageRoot!.GetAllBelow<Obstacle>()) toy.FallOff();
        RunSeconds(1);
        Assert.True(wagon.Position.X > start.X + 3);
        Assert.Equal(0, Vector3.Distance(place, ball.Position - wagon.Position), 0.3f);
    }

    [Fact]
    public void Whoever_clears_a_stage_with_the_last_ball_is_offered_more_for_the_next()
    {
        Play($"{Stage("Wagon", 1)}, {Stage("Wagon", 2)}", moves: 1);
        RunSeconds(2);
        Controller.NotifyMoveUsed(freeShot: false);
        foreach (var toy in Controller.CurrentStageRoot!.GetAllBelow<Obstacle>()) toy.FallOff();
        RunSeconds(8);
        Assert.Equal((2, AttemptState.OutOfMoves), (Controller.CurrentStage, Controller.State));
        TakeProblems();
    }

    [Fact]
    public void Leaving_in_the_middle_of_it_leaves_nothing_behind()
    {
        Play($"{Stage("Wagon", 1)}, {Stage("Wagon", 2)}");
        RunSeconds(2);
        foreach (var toy in Controller.CurrentStageRoot!.GetAllBelow<Obstacle>()) toy.FallOff();
        RunSeconds(1);
        Assert.True(Level.MotionHeld);
        Controller.StopLevel();
        RunSeconds(1);
        Assert.Equal((false, null, false), (Level.MotionHeld, Level.HeldStage, Controller.IsStageTransitionRunning));
        Load(1);
        RunSeconds(1);
        Assert.Equal((AttemptState.Playing, 1), (Controller.State, Controller.CurrentStage));
    }

    [Fact]
    public void Leaving_while_the_stages_are_shown_leaves_nothing_behind()
    {
        Play($"{Stage("Wagon", 1)}, {Stage("Wagon", 2)}, {Stage("Wagon", 3)}");
        Assert.True(Controller.IsStagePreviewRunning && Level.MotionHeld);
        Controller.NotifyLevelQuit();
        RunSeconds(1);
        Controller.StopLevel();
        RunSeconds(5);
        Assert.False(Level.MotionHeld);
    }

    [Fact]
    public void After_a_last_stage_that_comes_in_empty_the_player_shoots_at_what_stands_outside_the_stages()
    {
        Play($$"""
            {{Stage("Table_Rect", 1)}}, {{Stage("Table_Rect", 2)}}, {"Id": "Pinata", "Position": {"x": 9, "y": 8}, "Stage": -1}
            """);
        RunSeconds(2);
        var outside = Toys.Single(static toy => toy.Owner.Position.X > 5);
        for (int i = 0; i < 30; i++)
        {
            foreach (var toy in Controller.CurrentStageRoot!.GetAllBelow<Obstacle>()) toy.FallOff();
            RunSeconds(0.1);
        }

        RunSeconds(2);
        Assert.Equal((AttemptState.Playing, 2, true), (Controller.State, Controller.CurrentStage, BallController.Instance!.CanShoot));
        Assert.InRange(Controller.GameplayCamera!.WorldToViewport(outside.Owner.Position).X, 0, 1);
        outside.FallOff();
        Assert.Equal(AttemptState.Won, Controller.State);
    }

    [Fact]
    public void A_toy_outside_the_stages_wins_no_level_in_place_of_another()
    {
        Play($$"""
            {{Stage("Table_Rect", 1)}}, {{Stage("Table_Rect", 2)}}, {"Id": "Box_2", "Position": {"x": 9, "y": 8}, "Stage": -1}
            """);
        RunSeconds(2);
        foreach (var toy in Controller.CurrentStageRoot!.GetAllBelow<Obstacle>()) toy.FallOff();
        RunSeconds(2);
        var last = Controller.CurrentStageRoot!.GetAllBelow<Obstacle>();
        last[1].FallOff();
        Assert.Equal(AttemptState.Playing, Controller.State);
        last[0].FallOff();
        Assert.Equal(AttemptState.Won, Controller.State);
    }

    [Fact]
    public void A_toy_that_lands_on_another_stage_has_left_its_table()
    {
        Play($"{Stage("Wagon", 1)}, {Stage("Wagon", 2)}");
        RunSeconds(2);
        var toy = Controller.CurrentStageRoot!.GetAllBelow<Obstacle>()[1];
        toy.Owner.Position = Controller.CurrentLevel!.StageRoot(1).Position + new Vector3(3, 5, 0);
        Physics.SyncPlaces();
        RunSeconds(1);
        Assert.Equal(1, Controller.CurrentStageObstaclesLeft);
    }

    /// <summary>Stuck to one that waits, it could neither be hit nor fall.</summary>
    [Theory]
    [InlineData(1, 2)]
    [InlineData(2, 1)]
    public void A_magnet_does_not_stick_to_one_of_another_stage(params int[] order)
    {
        string[] colors = ["", "Red", "Blue"];
        Play(string.Join(", ", order.Select(stage => $$"""
            {{Stage("Wagon", stage)}}, {"Id": "Magnet{{colors[stage]}}_1", "Position": {"x": 2, "y": 3.5, "z": 0}, "Stage": {{stage}}}
            """)));
        RunSeconds(2);
        var magnet = Controller.CurrentStageRoot!.GetBelow<Magnet>()!;
        var waiting = Controller.CurrentLevel!.StageRoot(1).GetBelow<Magnet>()!;
        magnet.Owner.Position = waiting.Owner.Position + new Vector3(0, 1.5f, 0);
        Physics.SyncPlaces();
        RunSeconds(1);
        Assert.Equal((2, true, false), (Controller.CurrentStageObstaclesLeft, magnet == null, waiting.Completed));
    }

    static string Stage(string table, int stage) => $$"""
        {"Id": "{{table}}", "Position": {"x": 0, "y": 3, "z": 0}, "Stage": {{stage}}},
        {"Id": "Box_2", "Position": {"x": 0, "y": 4, "z": 0}, "Stage": {{stage}}},
        {"Id": "Box_2", "Position": {"x": 0, "y": 6, "z": 0}, "Stage": {{stage}}}
        """;
}
