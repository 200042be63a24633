using Engine.Dynamics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Before the first shot all stages pass the camera, from the last to the first.</summary>
sealed class StagePreview(LevelInPlay controller, LevelStages stages, StageBodies bodies, LevelCamera view)
{
    /// <summary>The level whose preview is prepared or runs.</summary>
    Level? m_level;

    /// <summary>The best field of view for each stage.</summary>
    float[] m_fitFov = [];

    /// <summary>The stage shown by the preview and the number of stages.</summary>
    public event Action<int, int>? StagePreviewed;

    public bool IsPrepared { get; private set; }

    public bool IsRunning => m_level != null && m_level == controller.CurrentLevel;

    public bool ShouldPreviewStages(Level? level, int attempt)
    {
        if (level == null || !level.IsMultiStage || view.Camera == null || !stages.Settings.PreviewEnabled) return false;
        return !stages.Settings.PreviewFirstAttemptOnly || attempt <= 1;
    }

    /// <summary>Behind the loading screen: all stages stand there, the last one in front of the camera.</summary>
    public void PrepareStagePreview(Level level)
    {
        var train = stages.Train!;
        int count = level.StageCount;
        for (int i = 1; i < count; i++)
        {
            level.StageRoot(i).Position = train.Origin;
            StageBodies.ActivateStage(level, level.StageRoot(i));
        }

        train.SpaceUnchained(MeasureSlot(level));
        train.Place(count - 1);
        view.ApplyFov(m_fitFov[^1]);
        Physics.SyncPlaces();
        train.ResetChains();
        for (int i = 1; i < count; i++) level.ApplySpawnStabilization(level.StageRoot(i));
        m_level = level;
        IsPrepared = true;
        Log.Message(
            $"[LevelController] Stage preview: {count} stages lined up, opening on stage {count} (fov {m_fitFov[^1]:F1}).");
    }

    /// <summary>The spacing at which the camera sees one stage at a time. Expects all stages to be centred in the view.</summary>
    float MeasureSlot(Level level)
    {
        var tables = new Bounds?[level.StageCount];
        m_fitFov = new float[level.StageCount];
        float widest = view.BaseFov, slot = 0;
        for (int i = 0; i < tables.Length; i++)
        {
            tables[i] = LevelStages.BoundsOf(level.StageRoot(i));
            m_fitFov[i] = view.FitFov(tables[i], view.Camera!.FieldOfView);
            widest = MathF.Max(widest, m_fitFov[i]);
        }

        foreach (var bounds in tables)
        {
            float shift = MathF.Max(stages.OffscreenShift(bounds, -1, widest), stages.OffscreenShift(bounds, 1, widest));
            slot = MathF.Max(slot, shift);
        }

        return slot;
    }

    public async Promise RunStagePreviewAsync(Level level)
    {
        if (!IsPrepared || !IsPlayed(level)) return;
        IsPrepared = false;
        Level.MotionHeld = true;
        int count = level.StageCount;
        for (int i = 0; i < count; i++) bodies.Freeze(level.StageRoot(i));

        int shown = count;
        Listeners.Notify(StagePreviewed, shown, count);
        await stages.HoldAsync(stages.Settings.PreviewFirstHold);
        while (shown > 1)
        {
            if (!IsPlayed(level)) return;
            int next = stages.Settings.PreviewSingleTween ? 1 : shown - 1;
            await PassStages(level, shown - 1, next - 1);
            if (!IsPlayed(level)) return;
            shown = next;
            if (shown == 1) break;
            Listeners.Notify(StagePreviewed, shown, count);
            await stages.HoldAsync(stages.Settings.PreviewDelay);
        }

        EndStagePreview(level);
        await stages.HoldAsync(stages.Settings.SettleDelay);
    }

    /// <summary>The next stage waits beside the one in play, where the player sees it, as do those behind it in a wide window.</summary>
    public async Promise ParkNextStageAsync(Level level)
    {
        if (!IsPlayed(level) || !stages.HasNext) return;
        int next = stages.Index + 1, last = stages.LastStageInSight(level, next);
        if (level.StageRoot(last).ActiveSelf) return;
        StageBodies.WakeStages(level, next, last);
        await Promise.Yield();
        if (IsPlayed(level) && stages.Index == next - 1) bodies.ParkStages(level, next, last);
    }

    public void Forget() => (m_level, IsPrepared) = (null, false);

    /// <summary>A destroyed level reads as null, and so equals the current one when there is none.</summary>
    bool IsPlayed(Level? level) => level != null && level == controller.CurrentLevel;

    /// <summary>Slides the stage train from one stage to another.</summary>
    async Promise PassStages(Level level, int from, int to)
    {
        var train = stages.Train!;
        var travel = new float[level.StageCount];
        float duration = stages.Settings.PreviewTween * (from - to);
        int announced = from + 1;
        for (float t = 0; t < duration;)
        {
            t += stages.Delta;
            float position = from - (from - to) * stages.Settings.PreviewEaseOut.Evaluate(Math.Clamp(t / duration, 0, 1));
            train.PlacePulled(from, train.StripX(position) - train.StripX(from), t, duration, travel);
            view.ApplyFov(FovAtStripPosition(m_fitFov, position));
            int nearest = Math.Clamp((int)MathF.Round(position), 0, level.StageCount - 1) + 1;
            if (stages.Settings.PreviewSingleTween && nearest < announced)
                Listeners.Notify(StagePreviewed, announced = nearest, level.StageCount);
            await Promise.Yield();
            if (!IsPlayed(level)) return;
        }
    }

    /// <summary>The first stage is in play, those in sight wait beside it, and the others are switched off.</summary>
    void EndStagePreview(Level level)
    {
        if (SandTerrain.Active != null) SandTerrain.Active.FinishRuts();
        stages.Train!.Place(0);
        view.ApplyFov(m_fitFov[0]);
        Physics.SyncPlaces();
        Level.MotionHeld = false;
        bodies.ThawBodies();
        int last = stages.LastStageInSight(level, 1);
        for (int i = last + 1; i < level.StageCount; i++) level.StageRoot(i).SetActive(false);
        bodies.ParkStages(level, 1, last);
        view.ConfigureBottomDeadZone(stages.CurrentRoot!);
        Listeners.Notify(StagePreviewed, 1, level.StageCount);
        m_level = null;
    }

    /// <summary>Interpolates the field of view between two stages.</summary>
    static float FovAtStripPosition(float[] fits, float position)
    {
        position = Math.Clamp(position, 0, fits.Length - 1);
        int i = (int)position;
        return float.Lerp(fits[i], fits[Math.Min(i + 1, fits.Length - 1)], position - i);
    }
}
