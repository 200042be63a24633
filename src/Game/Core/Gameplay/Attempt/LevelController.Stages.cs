using System.Numerics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Lines the stages up when a level is loaded, and knows which one is in play.</summary>
public sealed partial class LevelController
{
    /// <summary>The travel distance for a stage whose bounds can't be measured.</summary>
    const float UnknownShift = 40;

    /// <summary>The stage in play, counted from 0.</summary>
    int m_stageIndex;

    /// <summary>Set on levels with boats, which have settings of their own.</summary>
    MultiStageSettings? m_stageSettings;

    /// <summary>Null if the level has one stage.</summary>
    StageTrain? m_stageTrain;

    public MultiStageSettings StageSettings => m_stageSettings != null ? m_stageSettings : MultiStageSettings.Current;

    /// <summary>Starts at the first stage and counts the level's toys.</summary>
    void BeginStages(Level level)
    {
        ForgetStageMotion();
        m_stageIndex = 0;
        m_obstacles = level.StageRoot(0).GetAllBelow<Obstacle>();
        CaptureStageObstacleCounts(level, m_obstacles.Count);
        m_totalObstacles = level.CountFixedObstacles() + m_stageRecords.Sum(static stage => stage.ObstacleCount);
        if (level.IsMultiStage)
            m_log.Log($"Multi-stage level: {level.StageCount} stages, "
                + $"{m_totalObstacles} obstacles in total ({m_obstacles.Count} in stage 1).");
    }

    /// <summary>Chains the stages, and tells the arena how high the water or the sand stands under them.</summary>
    void SetUpStageTrain(Level? level)
    {
        (m_stageTrain, m_stageSettings) = (null, null);
        WaterSurface.LevelWaterline = SandTerrain.LevelFloor = float.NaN;
        if (level == null || !level.IsMultiStage) return;
        var hitches = level.Owner.GetAllBelow<WagonHitch>(includeInactive: true);
        var boat = hitches.Find(static hitch => hitch.Vehicle == VehicleKind.Boat);
        if (boat != null)
        {
            m_stageSettings = MultiStageSettings.Boat;
            if (boat.Table != null)
                WaterSurface.LevelWaterline = boat.Table.Owner.Position.Y - StageSettings.BoatWaterlineBelowTop;
        }
        else if (StageSettings.WagonSandDip > 0 && hitches.Count > 0)
        {
            float highest = hitches.Max(static hitch => hitch.GroundY);
            if (float.IsFinite(highest)) SandTerrain.LevelFloor = highest + StageSettings.WagonSandDip;
        }

        m_stageTrain = new StageTrain(level, StageSettings, HorizontalRight());
    }

    /// <summary>A toy of the stage in play touched another stage: it left the table.</summary>
    public bool IsOnOtherStage(SceneObject obstacle, SceneObject other)
    {
        var level = m_currentLevel;
        var current = CurrentStageRoot;
        if (level == null || !level.IsMultiStage || current == null || other.IsBelow(current) || !obstacle.IsBelow(current))
            return false;
        for (int i = 0; i < level.StageCount; i++)
        {
            if (i == m_stageIndex || level.StageRoot(i) == null || !other.IsBelow(level.StageRoot(i))) continue;
            m_log.Log(
                $"'{obstacle.Name}' landed on stage {i + 1} while stage {m_stageIndex + 1} is in play: "
                + "counted as off the table.");
            return true;
        }

        return false;
    }

    /// <summary>To the right of the screen, level with the ground.</summary>
    Vector3 HorizontalRight()
    {
        var right = m_camera != null ? m_camera.Owner.Right with { Y = 0 } : Vector3.UnitX;
        return right.LengthSquared() > 1e-6f ? Vector3.Normalize(right) : Vector3.UnitX;
    }

    /// <summary>The bounds of a stage's tables and toys; null if it has no tables.</summary>
    static Bounds? StageBounds(SceneObject stage)
    {
        Bounds? bounds = null;
        foreach (var table in stage.GetAllBelow<Table>(includeInactive: true))
        {
            var surface = table.SurfaceRenderer;
            if (surface != null && surface.Enabled) bounds = bounds?.Union(surface.Bounds) ?? surface.Bounds;
        }

        return bounds?.Union(StageReach.Of(stage));
    }

    /// <summary>How far a stage has to slide until it has left the screen.</summary>
    /// <param name="sign">1 to the right, -1 to the left.</param>
    float OffscreenShift(Bounds? tables, int sign, float fieldOfView)
    {
        if (tables is not { } bounds || m_camera == null || m_stageTrain == null) return UnknownShift;
        var camera = m_camera.Owner;
        float across = Vector3.Dot(camera.Right, m_stageTrain.Right);
        if (across < 0.001f) return UnknownShift;
        float widening =
            MathF.Tan(fieldOfView / 2 * Angles.ToRadians) * m_camera.Aspect * (1 + 2 * StageSettings.OffscreenMargin);
        float furthest = 0;
        for (int i = 0; i < 8; i++)
        {
            var corner = bounds.Corner(i) - camera.Position;
            float halfWidth = widening * MathF.Max(Vector3.Dot(corner, camera.Forward), 0.1f);
            furthest = MathF.Max(furthest, (halfWidth - sign * Vector3.Dot(corner, camera.Right)) / across);
        }

        return furthest;
    }

    /// <summary>The last stage that can be seen, at least <paramref name="first"/>.</summary>
    /// <param name="way">How far the train has yet to come.</param>
    int LastStageInSight(Level level, int first, float way = 0)
    {
        int last = Math.Min(first, level.StageCount - 1);
        while (last + 1 < level.StageCount && IsInSight(level.StageRoot(last + 1), way)) last++;
        return last;
    }

    bool IsInSight(SceneObject stage, float way) => m_camera != null && m_stageTrain != null
        && StageBounds(stage) is { } tables
        && OffscreenShift(tables.Moved(way * m_stageTrain.Right), -1, m_camera.FieldOfView) > 0;

    /// <summary>The best field of view for a stage's tables.</summary>
    float FitFov(Bounds? tables, float otherwise) =>
        m_camera != null && m_autoFitCameraFov && tables is { } bounds ? ComputeFitFov(bounds) : otherwise;
}
