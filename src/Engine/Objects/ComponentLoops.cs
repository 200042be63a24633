/*
 * Drives the per-frame callbacks from four sorted lists. Lifecycle adds a component just before
 * OnEnable and removes it just before OnDisable; each pass first runs the outstanding OnStart
 * calls, then walks a snapshot of its own list. Exceptions are logged per component, so the rest
 * of the pass still runs.
 */
using Engine.Logging;

namespace Engine.Objects;

/// <summary>The running components that have an update, physics step or late update callback.</summary>
static class ComponentLoops
{
    static readonly ComponentList s_starting = new();
    static readonly ComponentList s_physics = new();
    static readonly ComponentList s_updates = new();
    static readonly ComponentList s_lateUpdates = new();

    public static void Add(Component component)
    {
        var kind = component.Kind;
        if (kind.HasStart && !component.IsStarted) s_starting.Add(component);
        if (kind.HasPhysicsStep) s_physics.Add(component);
        if (kind.HasUpdate) s_updates.Add(component);
        if (kind.HasLateUpdate) s_lateUpdates.Add(component);
    }

    public static void Remove(Component component)
    {
        var kind = component.Kind;
        // A started component has already left the starting list. One disabled before its start is
        // taken out here and queued again by the next Add.
        if (kind.HasStart && !component.IsStarted) s_starting.Remove(component);
        if (kind.HasPhysicsStep) s_physics.Remove(component);
        if (kind.HasUpdate) s_updates.Remove(component);
        if (kind.HasLateUpdate) s_lateUpdates.Remove(component);
    }

    public static void PhysicsStep()
    {
        // Comes before the snapshot, so components enabled by an OnStart still join this step.
        Start();
        foreach (var component in s_physics.Snapshot())
        {
            // The snapshot may hold components that an earlier callback in this pass disabled or
            // destroyed.
            if (!component.IsRunning || component.IsDestroyed) continue;
            try { component.OnPhysicsStep(); }
            catch (Exception e) { EngineLog.CallbackFailed(component, nameof(Component.OnPhysicsStep), e); }
        }
    }

    public static void Update()
    {
        Start();
        foreach (var component in s_updates.Snapshot())
        {
            if (!component.IsRunning || component.IsDestroyed) continue;
            try { component.OnUpdate(); }
            catch (Exception e) { EngineLog.CallbackFailed(component, nameof(Component.OnUpdate), e); }
        }
    }

    public static void LateUpdate()
    {
        Start();
        foreach (var component in s_lateUpdates.Snapshot())
        {
            if (!component.IsRunning || component.IsDestroyed) continue;
            try { component.OnLateUpdate(); }
            catch (Exception e) { EngineLog.CallbackFailed(component, nameof(Component.OnLateUpdate), e); }
        }
    }

    /// <summary>First-frame callbacks may activate further components, which are started in the same call.</summary>
    static void Start()
    {
        // If A's OnStart enables B, B isn't in the current snapshot, but Count is then 1 and
        // another round starts it.
        while (s_starting.Count > 0)
        {
            foreach (var component in s_starting.Snapshot())
            {
                // Removed before the checks, so that skipped components leave the list too and the
                // outer loop can end.
                s_starting.Remove(component);
                if (component.IsStarted || !component.IsRunning || component.IsDestroyed) continue;
                // Set before the call, so an OnStart that throws or disables its own component
                // isn't run a second time.
                component.IsStarted = true;
                try { component.OnStart(); }
                catch (Exception e) { EngineLog.CallbackFailed(component, nameof(Component.OnStart), e); }
            }
        }
    }
}
