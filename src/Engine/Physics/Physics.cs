using System.Numerics;

namespace Engine.Physics;

/// <summary>
/// The physics of all loaded scenes: its settings, its steps and its queries. Queries see objects as they stand now,
/// also those placed or enabled since the last step.
/// </summary>
public static partial class Physics
{
    static readonly int[] s_touchedLayers = new int[32];

    static Physics() => Reset();

    /// <summary>What moves the world on. Under <see cref="PhysicsMode.Script"/> it stands still.</summary>
    public static PhysicsMode Mode { get; set; }

    public static bool IsSteppedByScript => Mode == PhysicsMode.Script;

    /// <summary>In units per second, per second.</summary>
    public static Vector3 Gravity { get; set; }

    /// <summary>Moves the world on by one step of the given length, in any mode.</summary>
    public static void Simulate(float seconds) => PhysicsWorld.Step(seconds);

    /// <summary>Copies the transforms of all moved objects to the physics now. Steps and queries do so by themselves.</summary>
    public static void SyncPlaces() => PhysicsWorld.ApplyChanges();

    /// <summary>Whether objects of two layers touch at all; they do unless told otherwise.</summary>
    public static bool LayersTouch(int a, int b) => (s_touchedLayers[a] >> b & 1) != 0;

    public static void SetLayersTouch(int a, int b, bool touch)
    {
        s_touchedLayers[a] = touch ? s_touchedLayers[a] | 1 << b : s_touchedLayers[a] & ~(1 << b);
        s_touchedLayers[b] = touch ? s_touchedLayers[b] | 1 << a : s_touchedLayers[b] & ~(1 << a);
    }

    /// <summary>The layers that a layer touches, as a mask.</summary>
    public static int TouchedLayers(int layer) => s_touchedLayers[layer];

    /// <summary>
    /// Existing contacts survive a layer change. This ends such contacts if the new layer doesn't allow them, and both sides are
    /// notified.
    /// </summary>
    public static void ApplyLayer(Collider collider) => PhysicsWorld.EndForbiddenContacts(collider);

    /// <summary>Lets two colliders pass through each other, until told otherwise or until one of them is gone.</summary>
    public static void IgnorePair(Collider a, Collider b, bool ignore = true)
    {
        if (ignore)
        {
            (a.Ignored ??= []).Add(b);
            (b.Ignored ??= []).Add(a);
            PhysicsWorld.EndContacts(a, b);
        }
        else
        {
            a.Ignored?.Remove(b);
            b.Ignored?.Remove(a);
        }
    }

    /// <summary>Back to the state of a fresh start.</summary>
    internal static void Reset()
    {
        Array.Fill(s_touchedLayers, -1);
        Mode = PhysicsMode.FixedStep;
        Gravity = new Vector3(0, -9.81f, 0);
        ResetSettings();
    }
}
