using System.Collections;
using System.Numerics;
using Engine.Dynamics;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>The stage is cleared: the train moves on until the next one stands in its place.</summary>
sealed class StageTransition(LevelInPlay controller, LevelStages stages, StageBodies bodies, LevelCamera view)
{
    Routine? m_running;

    /// <summary>The stage now in play and the number of stages.</summary>
    public event Action<int, int>? StageChanged;

    public bool IsRunning => m_running != null;

    /// <param name="opened">Called when the next stage stands in its place.</param>
    public void Begin(Action opened) => m_running = controller.StartRoutine(RunStageTransition(opened));

    public void Cancel()
    {
        if (m_running != null) m_running.Stop();
        m_running = null;
    }

    IEnumerator RunStageTransition(Action opened)
    {
        var level = controller.CurrentLevel!;
        yield return stages.HoldSeconds(stages.Settings.ClearHold);

        var move = PrepareStageMove(level);
        yield return null;
        if (controller.CurrentLevel != level) yield break;
        BeginStageMove(level, move);
        for (float t = 0; t < move.Duration;)
        {
            if (stages.Delta > 0) ShowStageMove(move, t += stages.Delta);
            yield return null;
        }

        EndStageMove(level, move);
        yield return stages.HoldSeconds(stages.Settings.SettleDelay);
        m_running = null;
        if (controller.CurrentLevel == level) opened();
    }

    /// <summary>
    /// Activates the stages that will be visible, computes their travel, and switches to the next stage's toys.
    /// </summary>
    StageMove PrepareStageMove(Level level)
    {
        int from = stages.Index;
        bool isChained = stages.Train!.ChainAfter(from) != null;
        float fov = view.Camera != null ? view.Camera.FieldOfView : 0;
        var move = new StageMove
        {
            From = from,
            Outgoing = level.StageRoot(from),
            Incoming = level.StageRoot(from + 1),
            FovStart = fov,
            Duration = MathF.Max(stages.Settings.ExitDuration, stages.Settings.EnterDelay + stages.Settings.EnterDuration),
        };
        if (isChained) MeasureTow(level, move);
        else MeasureDrive(level, move);

        move.LastWaiting = stages.LastStageInSight(level, from + 2, move.EnterDistance);
        StageBodies.WakeStages(level, from + 1, move.LastWaiting);
        stages.Enter(level, from + 1);
        StageDebris.DetachSimulatingObstacles(move.Outgoing, level.Owner);
        Log.Message($"[LevelController] Stage {stages.Index}/{level.StageCount} cleared — sliding in stage {stages.Index + 1} "
            + $"({stages.Obstacles.Count} obstacles; {(isChained ? "chained" : "unchained")}, exit {move.ExitDistance:F1}, "
            + $"enter {move.EnterDistance:F1}, fov {move.FovStart:F1} -> {move.FovTarget:F1}).");
        return move;
    }

    /// <summary>Towing: both stages travel the distance that brings the next one into place.</summary>
    void MeasureTow(Level level, StageMove move)
    {
        var way = stages.Train!.Origin - move.Incoming.Position;
        move.ExitDistance = move.EnterDistance = Vector3.Dot(way, stages.Train.Right);
        StageBodies.ActivateStage(level, move.Incoming);
        move.FovTarget = view.FitFov(LevelStages.BoundsOf(move.Incoming)?.Moved(way), move.FovStart);
    }

    /// <summary>Driving: one stage leaves the screen, the other comes in from just outside.</summary>
    void MeasureDrive(Level level, StageMove move)
    {
        var train = stages.Train!;
        var away = StageTrain.ParkedSpacing * train.Right;
        train.MoveFrom(move.From + 1, train.Origin - away);
        StageBodies.ActivateStage(level, move.Incoming);
        var incoming = LevelStages.BoundsOf(move.Incoming)?.Moved(away);
        move.FovTarget = view.FitFov(incoming, move.FovStart);
        float widest = MathF.Max(move.FovStart, move.FovTarget);
        move.ExitDistance = stages.OffscreenShift(LevelStages.BoundsOf(move.Outgoing), 1, widest);
        move.EnterDistance = stages.OffscreenShift(incoming, -1, widest);
        train.MoveFrom(move.From + 1, train.Origin - move.EnterDistance * train.Right);
    }

    void BeginStageMove(Level level, StageMove move)
    {
        stages.Settings.MoveFeedback?.Play();
        StageDebris.LeaveGroundDebris(move.Outgoing, level.Owner);
        StageDebris.TakeBalls(move.Outgoing);
        StageDebris.TakeBalls(move.Incoming);
        Level.MotionHeld = true;
        bodies.Freeze(move.Incoming);
        bodies.ParkStages(level, move.From + 2, move.LastWaiting);
        StageBodies.CarryBodies(move.Outgoing);
        move.Places = stages.Train!.RememberPlaces();
        move.Travel = new float[level.StageCount];
    }

    void ShowStageMove(StageMove move, float t)
    {
        stages.Train!.Travel(move.From, t, move.Duration, move.ExitDistance, move.EnterDistance, move.Travel);
        stages.Train.PlaceMoved(move.Places, move.Travel);
        float share = move.EnterDistance > 0 ? move.Travel[move.From + 1] / move.EnterDistance : 1;
        view.ApplyFov(move.FovStart + (move.FovTarget - move.FovStart) * share);
    }

    void EndStageMove(Level level, StageMove move)
    {
        for (int i = 0; i < move.Travel.Length; i++) move.Travel[i] = i <= move.From ? move.ExitDistance : move.EnterDistance;
        stages.Train!.PlaceMoved(move.Places, move.Travel);
        move.Incoming.Position = stages.Train.Origin;
        view.ApplyFov(move.FovTarget);
        Physics.SyncPlaces();
        Level.MotionHeld = false;
        bodies.ThawBodies();
        stages.Train.Forget(move.From);
        view.ConfigureBottomDeadZone(stages.CurrentRoot!);
        Listeners.Notify(StageChanged, stages.Index + 1, level.StageCount);
    }
}

/// <summary>The state of a transition from one stage to the next.</summary>
sealed class StageMove
{
    public required SceneObject Outgoing { get; init; }

    public required SceneObject Incoming { get; init; }

    /// <summary>The index of the outgoing stage.</summary>
    public required int From { get; init; }

    /// <summary>The index of the last stage that waits behind the incoming one.</summary>
    public int LastWaiting { get; set; }

    public float ExitDistance { get; set; }

    public float EnterDistance { get; set; }

    public float FovStart { get; init; }

    public float FovTarget { get; set; }

    /// <summary>In seconds.</summary>
    public float Duration { get; init; }

    /// <summary>Where each stage stood at first.</summary>
    public Vector3[] Places { get; set; } = [];

    /// <summary>How far each stage has come.</summary>
    public float[] Travel { get; set; } = [];
}
