using System.Numerics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>The camera looks down as steeply as the level's height allows, which lifts the cannon above the boosters.</summary>
public sealed partial class LevelCamera
{
    /// <summary>What each stage needs of the view, measured when the level is built.</summary>
    readonly List<Bounds> m_stageViews = [];

    /// <summary>Holds the camera, whose own rotation belongs to its shake.</summary>
    [Authored] SceneObject? m_cameraTilt;

    /// <summary>In degrees.</summary>
    [Authored] float m_flattestTilt = 4.2f, m_steepestTilt = 5.8f;

    bool m_hasBoosters;

    /// <param name="hasBoosters">Without them the camera stays flat: the first level's hint needs the room above the toys.</param>
    public void Tilt(Level level, bool hasBoosters)
    {
        m_hasBoosters = hasBoosters;
        float top = level.Owner.GetAllBelow<Entity>(includeInactive: true).Where(static entity => entity is not (Obstacle or Table))
            .Select(static entity => entity.Owner.Position.Y).Append(float.MinValue).Max();
        m_stageViews.Clear();
        for (int i = 0; i < level.StageCount; i++)
        {
            // A stage that waits stands off the screen.
            var way = level.StageRoot(0).Position - level.StageRoot(i).Position;
            if (LevelStages.BoundsOf(level.StageRoot(i))?.Moved(way) is { } bounds)
                m_stageViews.Add(bounds.Union(bounds.Center with { Y = MathF.Max(top, bounds.Center.Y) }));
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
