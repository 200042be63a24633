using System.Collections;
using System.Numerics;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>The stages of the level: which one is in play, what is left of it, and how they line up.</summary>
sealed class LevelStages(LevelInPlay controller, LevelCamera view)
{
    /// <summary>The travel distance for a stage whose bounds can't be measured.</summary>
    const float UnknownShift = 40;

    /// <summary>Set on levels with boats, which have settings of their own.</summary>
    MultiStageSettings? m_settings;

    /// <summary>The stage in play, counted from 0.</summary>
    public int Index { get; private set; }

    /// <summary>The toys of the stage in play.</summary>
    public List<Obstacle> Obstacles { get; private set; } = [];

    /// <summary>The toys of each stage at its start.</summary>
    public int[] ObstacleCounts { get; private set; } = [0];

    /// <summary>The toys of all stages, and those outside any stage.</summary>
    public int TotalObstacles { get; private set; }

    public int CompletedObstacles { get; set; }

    /// <summary>Null if the level has one stage.</summary>
    public StageTrain? Train { get; private set; }

    public MultiStageSettings Settings => m_settings != null ? m_settings : MultiStageSettings.Current;

    public SceneObject? CurrentRoot => Level != null ? Level.StageRoot(Index) : null;

    public bool HasNext => Level != null && Index + 1 < Level.StageCount;

    public int ObstaclesLeft => Math.Max(TotalObstacles - CompletedObstacles, 0);

    /// <summary>
    /// Nothing is left to shoot at: the next stage follows, or the level is won. On the last stage that includes toys outside
    /// the stages.
    /// </summary>
    public bool IsDone => CurrentObstaclesLeft == 0 && (HasNext || (CompletedObstacles > 0 && ObstaclesLeft == 0));

    /// <summary>The frame's delta time; 0 while physics is paused.</summary>
    public float Delta => Physics.IsSteppedByScript ? 0 : Time.Delta;

    public int CurrentObstaclesLeft
    {
        get
        {
            int left = 0;
            foreach (var obstacle in Obstacles)
            {
                if (obstacle != null && !obstacle.Completed) left++;
            }

            return left;
        }
    }

    Level? Level => controller.CurrentLevel;

    /// <summary>Starts at the first stage and counts the level's toys.</summary>
    public void BeginStages(Level level)
    {
        Enter(level, 0);
        ObstacleCounts = new int[level.StageCount];
        for (int i = 0; i < ObstacleCounts.Length; i++)
            ObstacleCounts[i] = i == 0 ? Obstacles.Count : Level.CountObstacles(level.StageRoot(i));
        (CompletedObstacles, TotalObstacles) = (0, level.CountFixedObstacles() + ObstacleCounts.Sum());
        if (level.IsMultiStage)
            Log.Message($"[LevelController] Multi-stage level: {level.StageCount} stages, "
                + $"{TotalObstacles} obstacles in total ({Obstacles.Count} in stage 1).");
    }

    public void Enter(Level level, int index) => (Index, Obstacles) = (index, level.StageRoot(index).GetAllBelow<Obstacle>());

    /// <summary>Chains the stages, and tells the arena how high the water or the sand stands under them.</summary>
    public void SetUpStageTrain(Level level)
    {
        (Train, m_settings) = (null, null);
        WaterSurface.LevelWaterline = SandTerrain.LevelFloor = float.NaN;
        if (!level.IsMultiStage) return;
        var hitches = level.Owner.GetAllBelow<WagonHitch>(includeInactive: true);
        var boat = hitches.Find(static hitch => hitch.Vehicle == VehicleKind.Boat);
        if (boat != null)
        {
            m_settings = MultiStageSettings.Boat;
            if (boat.Table != null) WaterSurface.LevelWaterline = boat.Table.Owner.Position.Y - Settings.BoatWaterlineBelowTop;
        }
        else if (Settings.WagonSandDip > 0 && hitches.Count > 0)
        {
            float highest = hitches.Max(static hitch => hitch.GroundY);
            if (float.IsFinite(highest)) SandTerrain.LevelFloor = highest + Settings.WagonSandDip;
        }

        Train = new StageTrain(level, Settings, HorizontalRight());
    }

    /// <summary>A toy of the stage in play touched another stage: it left the table.</summary>
    public bool IsOnOtherStage(SceneObject obstacle, SceneObject other)
    {
        var level = Level;
        var current = CurrentRoot;
        if (level == null || !level.IsMultiStage || current == null || other.IsBelow(current) || !obstacle.IsBelow(current))
            return false;
        for (int i = 0; i < level.StageCount; i++)
        {
            if (i == Index || level.StageRoot(i) == null || !other.IsBelow(level.StageRoot(i))) continue;
            Log.Message($"[LevelController] '{obstacle.Name}' landed on stage {i + 1} while stage {Index + 1} is in play: "
                + "counted as off the table.");
            return true;
        }

        return false;
    }

    /// <summary>To the right of the screen, level with the ground.</summary>
    Vector3 HorizontalRight()
    {
        var right = view.Camera != null ? view.Camera.Owner.Right with { Y = 0 } : Vector3.UnitX;
        return right.LengthSquared() > 1e-6f ? Vector3.Normalize(right) : Vector3.UnitX;
    }

    /// <summary>The bounds of a stage's tables and toys; null if it has no tables.</summary>
    public static Bounds? BoundsOf(SceneObject stage)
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
    public float OffscreenShift(Bounds? tables, int sign, float fieldOfView)
    {
        if (tables is not { } bounds || view.Camera == null || Train == null) return UnknownShift;
        var camera = view.Camera.Owner;
        float across = Vector3.Dot(camera.Right, Train.Right);
        if (across < 0.001f) return UnknownShift;
        float widening = MathF.Tan(fieldOfView / 2 * Angles.ToRadians) * view.Camera.Aspect * (1 + 2 * Settings.OffscreenMargin);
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
    public int LastStageInSight(Level level, int first, float way = 0)
    {
        int last = Math.Min(first, level.StageCount - 1);
        while (last + 1 < level.StageCount && IsInSight(level.StageRoot(last + 1), way)) last++;
        return last;
    }

    bool IsInSight(SceneObject stage, float way) => view.Camera != null && Train != null
        && BoundsOf(stage) is { } tables
        && OffscreenShift(tables.Moved(way * Train.Right), -1, view.Camera.FieldOfView) > 0;

    /// <summary>Waits, but not while the physics is paused.</summary>
    public async Promise HoldAsync(float seconds)
    {
        for (float held = 0; held < seconds;)
        {
            held += Delta;
            await Promise.Yield();
        }
    }

    /// <inheritdoc cref="HoldAsync"/>
    public IEnumerator HoldSeconds(float seconds)
    {
        for (float held = 0; held < seconds;)
        {
            held += Delta;
            yield return null;
        }
    }
}
