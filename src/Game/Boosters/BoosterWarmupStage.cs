/*
 * Builds a temporary root in front of a camera and hangs inactive slots under it, each of which is
 * filled, then switched on. Spawn clones a template into a slot, disables its game parts through
 * Strip and starts its particles through Kick; Lend instead switches on an object that is already
 * in the scene. Tick moves the root, and Dispose restores what was lent and destroys the root with
 * its copies.
 */
using System.Numerics;
using Core.Gameplay;
using Engine.Content;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Maths;

namespace Core.Boosters;

/// <summary>A grid in front of the camera with copies of what boosters show, without physics or game logic.</summary>
public sealed class BoosterWarmupStage : IDisposable
{
    const int ParticlesPerSystem = 8;

    readonly SceneObject m_root = new("BoosterWarmup");
    readonly List<(SceneObject Object, bool WasActive)> m_lent = [];
    readonly Vector3 m_drift;

    /// <summary>Horizontal and vertical spacing of the slots.</summary>
    readonly Vector2 m_spread;

    int m_slots;

    public BoosterWarmupStage(Camera camera, float distance, float driftPerFrame, Scene? scene)
    {
        if (scene is { IsLoaded: true }) Scenes.Move(m_root, scene);
        m_root.Position = camera.Owner.Position + camera.Owner.Forward * distance;
        m_drift = -camera.Owner.Forward * driftPerFrame;
        // Half the view's height at that distance is tan(FOV / 2) * distance; half of that puts
        // the outer slots midway between centre and edge. With 60 degrees and distance 10 the rows
        // are 2.89 apart, and an aspect of 0.5 makes the columns 1.44 apart.
        m_spread = new Vector2(camera.Aspect, 1) * MathF.Tan(camera.FieldOfView / 2 * Angles.ToRadians) * distance / 2;
    }

    public int Copies { get; private set; }

    public int ParticleSystems { get; private set; }

    public int Lent => m_lent.Count;

    public string Summary => $"{Copies} copies, {ParticleSystems} particle systems, {Lent} scene objects";

    static Mesh Sphere => Assets.Load<Mesh>("sphere");

    /// <param name="beforeWake">Gets the copy while it is still inactive.</param>
    public SceneObject? Spawn(SceneObject? template, Action<SceneObject>? beforeWake = null)
    {
        if (template == null || m_root == null) return null;
        var slot = NewSlot();
        // The slot is still inactive, so the copy's components don't wake until Strip and
        // beforeWake have changed them.
        var copy = template.Clone(slot);
        copy.LocalPosition = Vector3.Zero;
        Strip(copy);
        beforeWake?.Invoke(copy);
        slot.SetActive(true);
        Kick(copy);
        Copies++;
        return copy;
    }

    public void SpawnEffect(SceneObject? template) => Spawn(template);

    /// <summary>Spawns the ball twice if it fades at its end, since fading uses another material.</summary>
    public void SpawnBall(SceneObject? template)
    {
        var copy = Spawn(template);
        if (copy == null || !copy.TryGet<Ball>(out var ball)) return;
        if (ball.TransparentMaterial == null || ball.TransparentRenderer == null) return;
        Spawn(template, twin => twin.Get<Ball>()!.TransparentRenderer!.Material = ball.TransparentMaterial);
    }

    /// <summary>For particles that are emitted from a toy's mesh.</summary>
    public void SpawnMeshParticles(SceneObject? template) => Spawn(template, static copy => ObstacleGlow.EmitFrom(copy, Sphere));

    public void SpawnGlow(Material? material)
    {
        if (material == null || m_root == null) return;
        var slot = NewSlot();
        var shell = ObstacleGlow.AddShellRenderer(new SceneObject("Glow", slot), material);
        ObstacleGlow.Dress(shell, Sphere, Vector3.One, intensity: 1);
        slot.SetActive(true);
        Copies++;
    }

    /// <summary>Activates a scene object until the stage is disposed.</summary>
    public void Lend(SceneObject? sceneObject)
    {
        if (sceneObject == null) return;
        // Dispose needs the state from before the switch. Unlike a copy, a lent object stays in
        // its place and isn't stripped.
        m_lent.Add((sceneObject, sceneObject.ActiveSelf));
        sceneObject.SetActive(true);
        Kick(sceneObject);
    }

    public void Tick()
    {
        if (m_root != null) m_root.Position += m_drift;
    }

    public void Dispose()
    {
        foreach (var (lent, wasActive) in m_lent)
        {
            if (lent != null) lent.SetActive(wasActive);
        }

        m_lent.Clear();
        if (m_root != null) m_root.Destroy();
    }

    static void Strip(SceneObject copy)
    {
        foreach (var component in copy.GetAllBelow<Component>(includeInactive: true))
        {
            // A body is frozen in its slot by its settings; the other types are disabled.
            if (component is Rigidbody body) (body.IsKinematic, body.UsesGravity, body.Collides) = (true, false, false);
            else if (component is Collider or Ball or BarrageBomb) component.Enabled = false;
        }
    }

    SceneObject NewSlot()
    {
        var slot = new SceneObject($"Slot {m_slots}", m_root);
        slot.SetActive(false);
        // Rows of three fill from the lower left: slot 0 gives (-1, -1), 5 gives (1, 0), and 9
        // starts over at (-1, -1), overlapping slot 0.
        slot.LocalPosition = new Vector3(m_spread * new Vector2(m_slots % 3 - 1, m_slots / 3 % 3 - 1), 0);
        m_slots++;
        return slot;
    }

    void Kick(SceneObject root)
    {
        foreach (var system in root.GetAllBelow<ParticleSystem>(includeInactive: true))
        {
            // The loop visits nested systems itself, so Play leaves out children. Emit then brings
            // out particles at once, without waiting for the system's own emission.
            if (!system.IsPlaying) system.Play(withChildren: false);
            system.Emit(ParticlesPerSystem);
            ParticleSystems++;
        }
    }
}
