using Core.Stats;
using Engine.Maths;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Before the first shot all stages pass the camera, from the last to the first.</summary>
public sealed partial class LevelController
{
    /// <summary>The level whose preview is prepared or runs.</summary>
    Level? m_stagePreviewLevel;

    bool m_stagePreviewPrepared;

    /// <summary>The best field of view for each stage.</summary>
    float[] m_stageFitFov = [];

    /// <summary>The stage shown by the preview and the number of stages.</summary>
    public event Action<int, int>? StagePreviewed;

    public bool IsStagePreviewRunning => m_stagePreviewLevel != null && m_stagePreviewLevel == m_currentLevel;

    bool ShouldPreviewStages(Level? level)
    {
        if (level == null || !level.IsMultiStage || m_camera == null || !StageSettings.PreviewEnabled) return false;
        return !StageSettings.PreviewFirstAttemptOnly || !StatsService.HasInstance || StatsService.Instance.AttemptNumber <= 1;
    }

    /// <summary>Behind the loading screen: all stages stand there, the last one in front of the camera.</summary>
    void PrepareStagePreview(Level level)
    {
        var train = m_stageTrain!;
        int count = level.StageCount;
        for (int i = 1; i < count; i++)
        {
            level.StageRoot(i).Position = train.Origin;
            ActivateStage(level, level.StageRoot(i));
        }

        train.SpaceUnchained(MeasureSlot(level));
        train.Place(count - 1);
        ApplyFov(m_stageFitFov[^1]);
        Physics.SyncPlaces();
        train.ResetChains();
        for (int i = 1; i < count; i++) level.ApplySpawnStabilization(level.StageRoot(i));
        m_stagePreviewLevel = level;
        m_stagePreviewPrepared = true;
        m_log.Log($"Stage preview: {count} stages lined up, opening on stage {count} (fov {m_stageFitFov[^1]:F1}).");
    }

    /// <summary>The spacing at which the camera sees one stage at a time. Expects all stages to be centred in the view.</summary>
    float MeasureSlot(Level level)
    {
        var tables = new Bounds?[level.StageCount];
        m_stageFitFov = new float[level.StageCount];
        float widest = m_baseFov > 0 ? m_baseFov : m_camera!.FieldOfView, slot = 0;
        for (int i = 0; i < tables.Length; i++)
        {
            tables[i] = StageBounds(level.StageRoot(i));
            m_stageFitFov[i] = FitFov(tables[i], m_camera!.FieldOfView);
            widest = MathF.Max(widest, m_stageFitFov[i]);
        }

        foreach (var bounds in tables)
        {
            float shift = MathF.Max(OffscreenShift(bounds, -1, widest), OffscreenShift(bounds, 1, widest));
            slot = MathF.Max(slot, shift);
        }

        return slot;
    }

    async Promise RunStagePreviewAsync(Level level)
    {
        if (!m_stagePreviewPrepared || level == null || level != m_currentLevel) return;
        m_stagePreviewPrepared = false;
        OnStagePreviewStarted();
        Core.Gameplay.Level.MotionHeld = true;
        int count = level.StageCount;
        for (int i = 0; i < count; i++) FreezeBodies(level.StageRoot(i), m_frozenBodies);

        int shown = count;
        StagePreviewed?.Invoke(shown, count);
        await HoldAsync(StageSettings.PreviewFirstHold);
        while (shown > 1)
        {
            if (level != m_currentLevel) return;
            int next = StageSettings.PreviewSingleTween ? 1 : shown - 1;
            await PassStages(level, shown - 1, next - 1);
            if (level != m_currentLevel) return;
            shown = next;
            if (shown == 1) break;
            StagePreviewed?.Invoke(shown, count);
            await HoldAsync(StageSettings.PreviewDelay);
        }

        EndStagePreview(level);
        await HoldAsync(StageSettings.SettleDelay);
        if (level == m_currentLevel) OnStagePreviewFinished();
    }

    /// <summary>Slides the stage train from one stage to another.</summary>
    async Promise PassStages(Level level, int from, int to)
    {
        var train = m_stageTrain!;
        var travel = new float[level.StageCount];
        float duration = StageSettings.PreviewTween * (from - to);
        int announced = from + 1;
        for (float t = 0; t < duration;)
        {
            t += StageDelta;
            float position = from - (from - to) * StageSettings.PreviewEaseOut.Evaluate(Math.Clamp(t / duration, 0, 1));
            train.PlacePulled(from, train.StripX(position) - train.StripX(from), t, duration, travel);
            ApplyFov(FovAtStripPosition(m_stageFitFov, position));
            int nearest = Math.Clamp((int)MathF.Round(position), 0, level.StageCount - 1) + 1;
            if (StageSettings.PreviewSingleTween && nearest < announced)
                StagePreviewed?.Invoke(announced = nearest, level.StageCount);
            await Promise.Yield();
            if (level != m_currentLevel) return;
        }
    }

    /// <summary>The first stage is in play, the second waits beside it, and nobody sees the others.</summary>
    void EndStagePreview(Level level)
    {
        if (SandTerrain.Active != null) SandTerrain.Active.FinishRuts();
        m_stageTrain!.Place(0);
        ApplyFov(m_stageFitFov[0]);
        Physics.SyncPlaces();
        Core.Gameplay.Level.MotionHeld = false;
        ThawBodies();
        int last = LastStageInSight(level, 1);
        for (int i = last + 1; i < level.StageCount; i++) level.StageRoot(i).SetActive(false);
        ParkStages(level, 1, last);
        ConfigureBottomDeadZone(level);
        StagePreviewed?.Invoke(1, level.StageCount);
        m_stagePreviewLevel = null;
    }

    /// <summary>Interpolates the field of view between two stages.</summary>
    static float FovAtStripPosition(float[] fits, float position)
    {
        position = Math.Clamp(position, 0, fits.Length - 1);
        int i = (int)position;
        return float.Lerp(fits[i], fits[Math.Min(i + 1, fits.Length - 1)], position - i);
    }
}
