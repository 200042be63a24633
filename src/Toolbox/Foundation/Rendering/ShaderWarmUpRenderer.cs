/*
 * Runs as one routine from start to self-destruction. OnStart points the camera at a small render
 * target, then the routine switches the content on, emits and shifts particles, renders by hand
 * and clears up. Destroying the owner at the end leads to OnDestroy, which releases the target.
 * The particle list carries each system's earlier play state from emission to clearing.
 */
using System.Collections;
using System.Numerics;
using Engine.Drawing;
using Engine.Loop;

namespace Foundation.Rendering;

/// <summary>
/// Draws what a scene will show once, off the screen, so that no shader has to be compiled during play. It destroys its object
/// afterwards.
/// </summary>
public sealed class ShaderWarmUpRenderer : Component
{
    const int Width = 256, Height = 512;
    const int ParticlesEach = 10;

    readonly List<(ParticleSystem System, bool WasPlaying)> m_particles = [];
    RenderTarget? m_rt;

    [Authored] public Camera Camera { get; set; } = null!;

    [Authored] public int FramesToWait { get; set; } = 3;

    [Authored] public int FramesToWaitAfterParticles { get; set; } = 2;

    [Authored] public int FramesToRender { get; set; } = 1;

    [Authored] public int FramesToWaitAfter { get; set; } = 2;

    [Authored] public SceneObject ContentRoot { get; set; } = null!;

    /// <summary>All particle systems below them send some particles for the picture.</summary>
    [Authored] public List<SceneObject> ParticleRoots { get; set; } = [];

    public override void OnStart()
    {
        if (GraphicsDevice.Current is { } device) Camera.Target = m_rt = new RenderTarget(device, Width, Height, depth: false);
        StartRoutine(WarmUpCoroutine());
    }

    public override void OnDestroy()
    {
        // Stays null without a graphics device; the camera's target was then never changed here.
        if (m_rt == null) return;
        // The camera has to let go of the target before it is disposed.
        if (Camera != null) Camera.Target = null;
        m_rt.Dispose();
    }

    IEnumerator WarmUpCoroutine()
    {
        Log.Message("WarmUpCoroutine");
        for (int i = 0; i < FramesToWait; i++) yield return Wait.ForFrameEnd;
        ContentRoot.SetActive(true);
        EmitParticles();

        // A system that moves also shows what it leaves along its way.
        MoveParticles(Vector3.One);
        yield return Wait.ForFrameEnd;
        MoveParticles(-Vector3.One);
        // Counts from 1 because the frame between the two moves is already one of them: a setting
        // of 2 waits once more here, while 0 or 1 adds nothing.
        for (int i = 1; i < FramesToWaitAfterParticles; i++) yield return Wait.ForFrameEnd;

        for (int i = 0; i < FramesToRender; i++)
        {
            Camera.Render();
            yield return Wait.ForFrameEnd;
        }

        ClearParticles();
        for (int i = 0; i < FramesToWaitAfter; i++) yield return Wait.ForFrameEnd;
        Log.Message("WarmUpCoroutine done");
        Owner.Destroy();
    }

    void EmitParticles()
    {
        // Play states are recorded for all systems before the next loop starts any, or IsPlaying
        // would report what this method did.
        foreach (var root in ParticleRoots)
        {
            foreach (var system in root.GetAllBelow<ParticleSystem>(includeInactive: true))
                m_particles.Add((system, system.IsPlaying));
        }

        foreach (var (system, _) in m_particles)
        {
            system.Play(withChildren: false);
            system.EmitAt(Vector3.Zero, ParticlesEach);
            system.Simulate(0.001f);
        }
    }

    void MoveParticles(Vector3 way)
    {
        foreach (var (system, _) in m_particles)
        {
            if (system != null) system.Owner.Position += way;
        }
    }

    void ClearParticles()
    {
        foreach (var (system, wasPlaying) in m_particles)
        {
            if (system == null) continue;
            // Systems that were playing before go on without the emitted particles; the others
            // return to being stopped. Children are left out because the list has its own entries
            // for them.
            if (wasPlaying) system.Clear(withChildren: false);
            else system.Stop(withChildren: false, clear: true);
        }

        m_particles.Clear();
    }
}
