using System.Numerics;

namespace Core.Gameplay;

/// <summary>Sand that keeps traces. There is none yet.</summary>
public sealed class SandTerrain : Component
{
    /// <summary>The sand of the open arena; none elsewhere.</summary>
    public static SandTerrain? Active => null;

    /// <summary>Where the level's wagons stand; not a number if there are none, and then the arena decides.</summary>
    public static float LevelFloor { get; set; } = float.NaN;

    /// <summary>From one print of a wheel to the next.</summary>
    public float RutStep => 0;

    public float FloorHeight => 0;

    /// <summary>Lets a wheel leave a rut behind. False if it can leave no more.</summary>
    public bool DigRut(Vector3 from, Vector3 to, float halfTread, float depth) => false;

    /// <summary>Wheels leave no more ruts in this level.</summary>
    public void FinishRuts() { }
}
