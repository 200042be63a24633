using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Widens the camera's view until the tables of the stage fit, with their toys and wherever they move.</summary>
public sealed class LevelCamera : Component
{
    const int FitSteps = 24;

    /// <summary>The field of view at which the background has its own size.</summary>
    const float BackgroundFov = 30;

    [Authored] bool m_autoFitCameraFov = true;

    /// <summary>The share of the screen's width that stays free on each side.</summary>
    [Authored] float m_fovFitHorizontalMargin = 0.0005f;

    /// <summary>The share of the screen's height that stays free at the top, for the HUD.</summary>
    [Authored] float m_fovFitTopMargin = 0.135f;

    [Authored] float m_fovFitMaxFov = 80;
    [Authored] bool m_logFovFit = true;

    /// <summary>The narrowest field of view, read from the camera at the first fit.</summary>
    [Authored] float m_baseFov = -1;

    /// <summary>Grows with the view, so that the background always fills it.</summary>
    [Authored] SceneObject? m_backgroundImageScalePivot;

    /// <summary>Holds the camera, whose own rotation belongs to its shake.</summary>
    [Authored] SceneObject? m_cameraTilt;

    /// <summary>In degrees.</summary>
    [Authored] float m_flattestTilt = 4.2f, m_steepestTilt = 5.8f;

    SceneObject? m_framedStage;

    /// <summary>The stage's bounds at its start: flying toys mustn't widen the view.</summary>
    Bounds? m_framedBounds;

    float m_framedAspect;

    /// <summary>What each stage needs of the view, measured when the level is built.</summary>
    readonly List<Bounds> m_stageViews = [];

    /// <summary>What stays in place while the stages change, such as a piñata: it has to be seen with each of them.</summary>
    Bounds m_fixedView = Bounds.Empty;

    bool m_hasBoosters;

    public Camera? Camera { get; private set; }

    public float BaseFov => m_baseFov > 0 ? m_baseFov : Camera!.FieldOfView;

    /// <summary>Shows the first stage of a level that has just been built.</summary>
    public void Show(SceneObject stage)
    {
        FitCameraFovToTables(stage);
        if (Camera != null) ScaleBackground(Camera.FieldOfView);
        ConfigureBottomDeadZone(stage);
    }

    /// <summary>Fits the view anew when the window has changed its shape.</summary>
    /// <param name="isMoving">Something else controls the field of view now.</param>
    /// <returns>Whether it was fitted.</returns>
    public bool FollowWindow(SceneObject stage, bool isMoving)
    {
        if (Camera == null) return false;
        if (m_framedAspect == 0) m_framedAspect = Camera.Aspect;
        if (isMoving) return false;
        if (stage != m_framedStage) (m_framedStage, m_framedBounds) = (stage, LevelStages.BoundsOf(stage));
        if (Camera.Aspect == m_framedAspect) return false;
        m_framedAspect = Camera.Aspect;
        FitTilt();
        ApplyFov(FitFov(m_framedBounds, Camera.FieldOfView));
        return true;
    }

    /// <summary>The best field of view for a stage's tables.</summary>
    public float FitFov(Bounds? tables, float otherwise) =>
        Camera != null && m_autoFitCameraFov && tables is { } bounds ? ComputeFitFov(bounds) : otherwise;

    public void ResolveGameplayCamera() => Camera = FindCamera();

    Camera? FindCamera()
    {
        foreach (var camera in Camera.All)
        {
            if (camera.Owner.Tag == Camera.MainTag && camera.Owner.Scene == Owner.Scene) return camera;
        }

        return Camera.Main;
    }

    void FitCameraFovToTables(SceneObject stage)
    {
        if (!m_autoFitCameraFov || Camera == null) return;
        if (m_baseFov < 0) m_baseFov = Camera.FieldOfView;
        Camera.FieldOfView = m_baseFov;
        var tables = stage.GetAllBelow<Table>();
        if (!TryGetTableBounds(tables, out var bounds, out int rendererCount))
        {
            if (m_logFovFit) Log.Message("[FovFit] no table meshes found; keeping base FOV.");
            return;
        }

        bounds = bounds.Union(StageReach.Of(stage));
        if (m_logFovFit) LogFit(tables.Count, rendererCount, bounds);
        float fov = ComputeFitFov(bounds);
        Camera.FieldOfView = fov;
        if (!m_logFovFit) return;
        if (Mathx.Approximately(fov, m_baseFov))
        {
            Log.Message($"[FovFit] table width already fits at base FOV {m_baseFov:0.##}; no change.");
            return;
        }

        var span = ViewportSpan(bounds, fov);
        Log.Message($"[FovFit] raised FOV {m_baseFov:0.##} -> {fov:0.##} to fit width (final "
            + $"viewportX=[{span.Min.X:0.###},{span.Max.X:0.###}]).");
    }

    /// <summary>The combined bounds of the table tops; false if none is drawn.</summary>
    bool TryGetTableBounds(IReadOnlyList<Table> tables, out Bounds bounds, out int rendererCount)
    {
        bounds = default;
        rendererCount = 0;
        foreach (var table in tables)
        {
            var surface = table.SurfaceRenderer;
            if (surface == null || !surface.Enabled) continue;
            var own = surface.Bounds;
            bounds = rendererCount++ == 0 ? own : bounds.Union(own);
            if (!m_logFovFit) continue;
            Log.Message($"[FovFit] table='{table.Owner.Name}' surface='{surface.Owner.Name}' worldBounds center={own.Center} "
                + $"size={own.Size}");
        }

        return rendererCount > 0;
    }

    /// <summary>The narrowest view that shows the whole width, and the top below the HUD.</summary>
    float ComputeFitFov(Bounds bounds, bool warns = true)
    {
        bounds = bounds.Union(m_fixedView);
        float saved = Camera!.FieldOfView;
        if (m_baseFov < 0) m_baseFov = saved;
        float result = m_baseFov;
        if (!Fits(bounds, m_baseFov))
        {
            result = m_fovFitMaxFov;
            if (Fits(bounds, m_fovFitMaxFov)) result = FindFit(bounds);
            else if (warns)
            {
                Log.Warning($"[FovFit] table width doesn't fit even at max FOV {m_fovFitMaxFov:0.#}; clamping. "
                    + $"combinedBounds size={bounds.Size}");
            }
        }

        Camera.FieldOfView = saved;
        return result;
    }

    public void ApplyFov(float fieldOfView)
    {
        if (Camera == null) return;
        Camera.FieldOfView = fieldOfView;
        ScaleBackground(fieldOfView);
    }

    /// <summary>Tells the cannon where the tables of the stage end on the screen.</summary>
    public void ConfigureBottomDeadZone(SceneObject stage)
    {
        var cannon = BallController.Instance;
        if (cannon == null) return;
        var tables = stage.GetAllBelow<Table>();
        if (tables.Count > 0 && Camera != null) cannon.SetBottomDeadZone(tables, Camera, StageReach.BelowTables(stage, tables));
        else cannon.ResetBottomDeadZone();
    }

    void ScaleBackground(float fieldOfView)
    {
        if (m_backgroundImageScalePivot != null)
            m_backgroundImageScalePivot.LocalScale = new Vector3(fieldOfView / BackgroundFov);
    }

    float FindFit(in Bounds bounds)
    {
        float tooNarrow = m_baseFov, fits = m_fovFitMaxFov;
        for (int i = 0; i < FitSteps; i++)
        {
            float middle = (tooNarrow + fits) / 2;
            if (Fits(bounds, middle)) fits = middle;
            else tooNarrow = middle;
        }

        return fits;
    }

    bool Fits(in Bounds bounds, float fieldOfView)
    {
        var span = ViewportSpan(bounds, fieldOfView);
        return span.Min.Z > 0 && span.Min.X >= m_fovFitHorizontalMargin && span.Max.X <= 1 - m_fovFitHorizontalMargin
            && span.Max.Y <= 1 - m_fovFitTopMargin;
    }

    /// <summary>
    /// Where the corners appear: x and y as shares of the screen, z in front of the camera. The camera keeps the field of view.
    /// </summary>
    Bounds ViewportSpan(in Bounds bounds, float fieldOfView)
    {
        Camera!.FieldOfView = fieldOfView;
        var span = Bounds.Empty;
        for (int i = 0; i < 8; i++) span = span.Union(Camera.WorldToViewport(bounds.Corner(i)));
        return span;
    }

    void LogFit(int tableCount, int rendererCount, in Bounds bounds)
    {
        var span = ViewportSpan(bounds, m_baseFov);
        var pixels = Camera!.Pixels;
        Log.Message($"[FovFit] cam='{Camera.Owner.Name}' pos={Camera.Owner.Position} baseFov={m_baseFov:0.##} "
            + $"aspect={Camera.Aspect:0.###} px={pixels.X}x{pixels.Y} margin={m_fovFitHorizontalMargin} | "
            + $"tables={tableCount} renderers={rendererCount} combinedBounds center={bounds.Center} size={bounds.Size} | "
            + $"atBaseFov viewportX=[{span.Min.X:0.###},{span.Max.X:0.###}] "
            + $"viewportY=[{span.Min.Y:0.###},{span.Max.Y:0.###}] minCornerZ={span.Min.Z:0.##}");
    }

    /// <summary>Looks down as steeply as the level's height allows, which lifts the cannon above the boosters.</summary>
    /// <param name="hasBoosters">Without them the camera stays flat: the first level's hint needs the room above the toys.</param>
    public void Tilt(Level level, bool hasBoosters)
    {
        m_hasBoosters = hasBoosters;
        float top = level.Owner.GetAllBelow<Entity>(includeInactive: true).Where(static entity => entity is not (Obstacle or Table))
            .Select(static entity => entity.Owner.Position.Y).Append(float.MinValue).Max();
        m_fixedView = level.Owner.GetAllBelow<Entity>(includeInactive: true).Where(entity => level.IsFixedEntity(entity.Owner))
            .Aggregate(Bounds.Empty, static (all, entity) => all.Union(StageReach.Of(entity.Owner)));
        m_stageViews.Clear();
        for (int i = 0; i < level.StageCount; i++)
        {
            // A stage that waits stands off the screen.
            var way = level.StageRoot(0).Position - level.StageRoot(i).Position;
            if (LevelStages.BoundsOf(level.StageRoot(i))?.Moved(way) is { } bounds)
                m_stageViews.Add(bounds.Union(bounds.Center with { Y = MathF.Max(top, bounds.Center.Y) }).Union(m_fixedView));
        }

        FitTilt();
    }

    void FitTilt()
    {
        if (m_cameraTilt == null || Camera == null) return;
        SetTilt(m_flattestTilt);
        float tilt = m_hasBoosters ? m_steepestTilt : m_flattestTilt;
        foreach (var bounds in m_stageViews)
        {
            float fov = m_autoFitCameraFov ? ComputeFitFov(bounds, warns: false) : Camera.FieldOfView;
            tilt = MathF.Min(tilt, SteepestTilt(bounds, fov));
        }

        SetTilt(MathF.Max(tilt, m_flattestTilt));
    }

    void SetTilt(float degrees) => m_cameraTilt!.LocalRotation = Angles.FromEuler(degrees, 0, 0);

    /// <summary>The angle at which the highest edge reaches the part of the screen that belongs to the HUD.</summary>
    float SteepestTilt(in Bounds bounds, float fieldOfView)
    {
        var eye = Camera!.Owner.Position;
        float height = bounds.Max.Y - eye.Y;
        float elevation = MathF.Max(MathF.Atan2(height, bounds.Min.Z - eye.Z), MathF.Atan2(height, bounds.Max.Z - eye.Z));
        float highest = MathF.Atan((1 - 2 * m_fovFitTopMargin) * MathF.Tan(fieldOfView / 2 * Angles.ToRadians));
        return (highest - elevation) / Angles.ToRadians;
    }
}
