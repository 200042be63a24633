using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>
/// The physics of all loaded scenes: its settings, its steps and its queries. Queries see objects as they stand now,
/// also those placed or enabled since the last step.
/// </summary>
public static class Physics
{
    const int FullIterations = 30;

    static readonly int[] s_touchedLayers = new int[32];
    static float s_sleepThreshold;

    static Physics() => Reset();

    /// <summary>What moves the world on. Under <see cref="PhysicsMode.Script"/> it stands still.</summary>
    public static PhysicsMode Mode { get; set; }

    public static bool IsSteppedByScript => Mode == PhysicsMode.Script;

    /// <summary>In units per second, per second.</summary>
    public static Vector3 Gravity { get; set; }

    /// <summary>Solver iterations: 30 is full quality, 12 is enough for a slow machine.</summary>
    public static int SolverIterations { get; set; }

    /// <summary>The solver works below full quality.</summary>
    internal static bool HasFewIterations => SolverIterations < FullIterations;

    /// <summary>Iterations that remove the velocity left by position corrections; 6 is full quality.</summary>
    public static int VelocitySolverIterations { get; set; }

    /// <summary>Hits slower than this don't bounce.</summary>
    public static float BounceThreshold { get; set; }

    /// <summary>Bodies whose energy per mass stays below this fall asleep.</summary>
    public static float SleepThreshold
    {
        get => s_sleepThreshold;
        set
        {
            if (s_sleepThreshold == value) return;
            s_sleepThreshold = value;
            PhysicsWorld.ApplySleepSpeed();
        }
    }

    /// <summary>The fastest turn, in radians a second, of bodies that don't set their own.</summary>
    public static float DefaultMaxAngularSpeed { get; set; }

    /// <summary>How fast overlapping bodies are pushed apart that don't set their own speed.</summary>
    public static float DefaultMaxDepenetrationSpeed { get; set; }

    /// <summary>If false, bodies still collide, but no contact callbacks are raised.</summary>
    public static bool ReportsContacts { get; set; }

    /// <summary>On: every query finds triggers, also one that doesn't ask for them.</summary>
    public static bool QueriesHitTriggers { get; set; }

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

    /// <summary>A counter of the physics by its name, such as "Contacts"; -1 for an unknown one.</summary>
    public static long Counter(string name)
    {
        if (!PhysicsWorld.Exists) return Counters.Names.Contains(name) ? 0 : -1;
        return Counters.Read(name);
    }

    /// <summary>The first collider on the way. Colliders around the start don't count.</summary>
    public static bool Raycast(Vector3 origin, Vector3 direction, out RayHit hit, float maxDistance = float.PositiveInfinity,
        int layers = Layers.All, bool hitTriggers = false) =>
        SceneQuery.Ray(origin, direction, maxDistance, layers, hitTriggers, out hit);

    public static bool Raycast(Vector3 origin, Vector3 direction, float maxDistance = float.PositiveInfinity,
        int layers = Layers.All, bool hitTriggers = false) =>
        SceneQuery.Ray(origin, direction, maxDistance, layers, hitTriggers, out _);

    public static bool Raycast(in Ray ray, out RayHit hit, float maxDistance = float.PositiveInfinity, int layers = Layers.All,
        bool hitTriggers = false) => SceneQuery.Ray(ray.Origin, ray.Direction, maxDistance, layers, hitTriggers, out hit);

    /// <summary>The first collider that a moving sphere meets. Colliders that it touches at the start don't count.</summary>
    public static bool SphereCast(Vector3 origin, float radius, Vector3 direction, out RayHit hit,
        float maxDistance = float.PositiveInfinity, int layers = Layers.All, bool hitTriggers = false) =>
        SceneQuery.Sphere(origin, radius, direction, maxDistance, layers, hitTriggers, out hit);

    /// <summary>Fills a buffer with colliders reaching into a sphere and tells how many; what doesn't fit is left out.</summary>
    public static int OverlapSphere(Vector3 center, float radius, Span<Collider> into, int layers = Layers.All,
        bool hitTriggers = false) =>
        SceneQuery.Overlap(
            SupportPrimitives.CreateSphere(AtLeastTiny(radius)), Quaternion.Identity, center, into, layers, hitTriggers);

    /// <summary>As <see cref="OverlapSphere"/>, for a turned box.</summary>
    public static int OverlapBox(Vector3 center, Vector3 halfExtents, Quaternion rotation, Span<Collider> into,
        int layers = Layers.All, bool hitTriggers = false)
    {
        var box = new JVector(AtLeastTiny(halfExtents.X), AtLeastTiny(halfExtents.Y), AtLeastTiny(halfExtents.Z));
        return SceneQuery.Overlap(SupportPrimitives.CreateBox(box), rotation, center, into, layers, hitTriggers);
    }

    /// <summary>As <see cref="OverlapSphere"/>, for all that lies within a radius of a line.</summary>
    public static int OverlapCapsule(Vector3 from, Vector3 to, float radius, Span<Collider> into, int layers = Layers.All,
        bool hitTriggers = false)
    {
        var along = to - from;
        float length = along.Length();
        if (length < 1e-5f) return OverlapSphere(from, radius, into, layers, hitTriggers);
        JQuaternion turn = JQuaternion.CreateFromToRotation(JVector.UnitY, along / length);
        var capsule = SupportPrimitives.CreateCapsule(AtLeastTiny(radius), length / 2);
        return SceneQuery.Overlap(capsule, turn, (from + to) / 2, into, layers, hitTriggers);
    }

    /// <summary>Whether two colliders overlap, how deep, and the direction that takes the first out the shortest way.</summary>
    public static bool Penetration(Collider a, Collider b, out Vector3 direction, out float depth)
    {
        PhysicsWorld.ApplyChanges();
        (direction, depth) = (default, 0);
        if (a.Home == null || b.Home == null) return false;
        using var skinOff = ColliderShape.TrueSurfaces();
        ref var bodyA = ref a.Home.Solver.Data;
        ref var bodyB = ref b.Home.Solver.Data;
        foreach (var shapeA in a.Shapes)
        {
            foreach (var shapeB in b.Shapes)
            {
                if (!NarrowPhase.MprEpa(shapeA, shapeB, bodyA.Orientation, bodyB.Orientation, bodyA.Position, bodyB.Position,
                    out JVector _, out _, out var normal, out float overlap) || overlap <= depth) continue;
                (direction, depth) = (-normal, overlap);
            }
        }

        return depth > 0;
    }

    /// <summary>Back to the state of a fresh start.</summary>
    internal static void Reset()
    {
        Array.Fill(s_touchedLayers, -1);
        Mode = PhysicsMode.FixedStep;
        Gravity = new Vector3(0, -9.81f, 0);
        ResetSettings();
    }

    static void ResetSettings()
    {
        SolverIterations = FullIterations;
        VelocitySolverIterations = 6;
        BounceThreshold = 1;
        s_sleepThreshold = 0.005f;
        DefaultMaxAngularSpeed = 50;
        DefaultMaxDepenetrationSpeed = 10;
        ReportsContacts = true;
        QueriesHitTriggers = false;
    }

    static float AtLeastTiny(float size) => MathF.Max(size, 1e-4f);
}

/// <summary>What advances the simulation.</summary>
public enum PhysicsMode
{
    /// <summary>Steps of equal length, as many as the time asks for.</summary>
    FixedStep,

    /// <summary>One step a frame, as long as the frame.</summary>
    PerFrame,

    /// <summary>Only <see cref="Physics.Simulate"/>. The world stands still otherwise; physics callbacks go on.</summary>
    Script,
}
