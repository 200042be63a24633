using Engine.Logging;
using Engine.Loop;

namespace Engine.Objects;

/// <summary>
/// Runs the create, enable, disable and destroy callbacks of components; one that throws doesn't stop the others.
/// </summary>
static class Lifecycle
{
    static readonly Stack<List<Component>> s_lists = new();

    /// <summary>All components below a root that just became active: everything is created before anything is enabled.</summary>
    public static void Activate(SceneObject root)
    {
        var components = Collect(root);
        foreach (var component in components)
        {
            if (!component.IsDestroyed && component.Owner.IsActive) Create(component);
        }

        foreach (var component in components)
        {
            if (component.IsActiveAndEnabled && component.IsCreated) Enable(component);
        }

        Return(components);
    }

    /// <summary>All components below a root that has just stopped being active.</summary>
    public static void Deactivate(SceneObject root)
    {
        var components = Collect(root);
        foreach (var component in components)
        {
            if (component.Owner.IsActive) continue;
            Disable(component);
            Routines.StopAll(component);
        }

        Return(components);
    }

    public static void Create(Component component)
    {
        if (component.IsCreated) return;
        component.IsCreated = true;
        try { component.OnCreate(); }
        catch (Exception e) { EngineLog.CallbackFailed(component, nameof(Component.OnCreate), e); }
    }

    public static void Enable(Component component)
    {
        if (component.IsRunning) return;
        component.IsRunning = true;
        ComponentLoops.Add(component);
        try { component.OnEnable(); }
        catch (Exception e) { EngineLog.CallbackFailed(component, nameof(Component.OnEnable), e); }
    }

    public static void Disable(Component component)
    {
        if (!component.IsRunning) return;
        component.IsRunning = false;
        ComponentLoops.Remove(component);
        try { component.OnDisable(); }
        catch (Exception e) { EngineLog.CallbackFailed(component, nameof(Component.OnDisable), e); }
    }

    public static void Destroy(Component component)
    {
        Disable(component);
        if (!component.IsCreated) return;
        try { component.OnDestroy(); }
        catch (Exception e) { EngineLog.CallbackFailed(component, nameof(Component.OnDestroy), e); }

        // Last, since that call may have started another.
        Routines.StopAll(component);
    }

    /// <summary>To the components on and below an object of which a parent has changed.</summary>
    public static void ReportNewParent(SceneObject o)
    {
        foreach (var component in o.Components)
        {
            if (component is not IParentChanged listener || component.IsDestroyed) continue;
            try { listener.OnParentChanged(); }
            catch (Exception e) { EngineLog.CallbackFailed(component, nameof(IParentChanged.OnParentChanged), e); }
        }

        foreach (var child in o.Children) ReportNewParent(child);
    }

    static List<Component> Collect(SceneObject root)
    {
        var list = s_lists.Count > 0 ? s_lists.Pop() : [];
        root.AddComponentsBelow(list);
        SortByOrder(list);
        return list;
    }

    static void Return(List<Component> list)
    {
        list.Clear();
        s_lists.Push(list);
    }

    /// <summary>Keeps tree order among equals; nearly always there is nothing to move.</summary>
    static void SortByOrder(List<Component> list)
    {
        for (int i = 1; i < list.Count; i++)
        {
            var component = list[i];
            int at = i;
            for (; at > 0 && list[at - 1].Kind.Order > component.Kind.Order; at--) list[at] = list[at - 1];
            list[at] = component;
        }
    }
}
