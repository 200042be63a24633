using System.Numerics;

namespace Engine.Physics;

/// <summary>
/// The physics of all loaded scenes: its rules, its steps and its questions. Questions see objects as they stand now,
/// also those placed or enabled since the last step.
/// </summary>
public static partial class Physics
{
    /// <summary>What moves the world on. Under <see cref="PhysicsMode.Script"/> it stands still.</summary>
    public static PhysicsMode Mode { get; set; }

    public static bool IsSteppedByScript => Mode == PhysicsMode.Script;

    /// <summary>In units per second, per second.</summary>
    public static Vector3 Gravity { get; set; } = new(0, -9.81f, 0);

    /// <summary>Moves the world on by one step of the given length, in any mode.</summary>
    public static void Simulate(float seconds) => throw new NotImplementedException();

    /// <summary>Takes over the places of all moved objects now. Steps and questions do so by themselves.</summary>
    public static void SyncPlaces() => throw new NotImplementedException();

    /// <summary>Whether objects of two layers touch at all; they do unless told otherwise.</summary>
    public static bool LayersTouch(int a, int b) => throw new NotImplementedException();

    public static void SetLayersTouch(int a, int b, bool touch) => throw new NotImplementedException();

    /// <summary>The layers that a layer touches, as a mask.</summary>
    public static int TouchedLayers(int layer) => throw new NotImplementedException();

    /// <summary>Lets two colliders pass through each other, until told otherwise or until one of them is gone.</summary>
    public static void IgnorePair(Collider a, Collider b, bool ignore = true) => throw new NotImplementedException();
}
