using System.Numerics;

namespace Core.Gameplay;

/// <summary>The water of an arena. There is none yet.</summary>
public sealed class WaterSurface : Component
{
    /// <summary>The water of the open arena; none on land.</summary>
    public static WaterSurface? Instance => null;

    /// <summary>Where the level's boats float; not a number if there are none, and then the arena decides.</summary>
    public static float LevelWaterline { get; set; } = float.NaN;

    public float SurfaceHeight => 0;

    /// <summary>Whether a way goes under, and after which share of it.</summary>
    public bool CrossesSurface(Vector3 from, Vector3 to, out float fraction)
    {
        fraction = 0;
        return false;
    }
}
