using System.Runtime.InteropServices;

namespace Engine.Objects;

public sealed partial class SceneObject
{
    readonly List<Component> m_components = [];

    /// <summary>All components in the order in which they were added.</summary>
    public ReadOnlySpan<Component> Components => CollectionsMarshal.AsSpan(m_components);

    /// <summary>On an active object the component is created and enabled before the call returns.</summary>
    public T Add<T>() where T : Component, new() => (T)Attach(new T());

    public Component Add(Type type) => Attach((Component)Activator.CreateInstance(type)!);

    public T GetOrAdd<T>() where T : Component, new()
    {
        var found = Get<T>();
        return found != null ? found : Add<T>();
    }

    /// <summary>The first component of a class or interface on this object.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in Components)
        {
            if (component is T wanted && !component.IsDestroyed) return wanted;
        }

        return null;
    }

    public bool TryGet<T>([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out T? component) where T : class
    {
        component = Get<T>();
        return !ReferenceEquals(component, null);
    }

    /// <summary>The first one in tree order, this object first.</summary>
    public T? GetBelow<T>(bool includeInactive = false) where T : class
    {
        if (!includeInactive && !IsActive) return null;
        var found = Get<T>();
        if (!ReferenceEquals(found, null)) return found;
        foreach (var child in Children)
        {
            found = child.GetBelow<T>(includeInactive);
            if (!ReferenceEquals(found, null)) return found;
        }

        return null;
    }

    /// <summary>The nearest one, this object first, then up the tree.</summary>
    public T? GetAbove<T>(bool includeInactive = false) where T : class
    {
        for (var o = this; !ReferenceEquals(o, null); o = o.m_parent)
        {
            if (!includeInactive && !o.IsActive) continue;
            var found = o.Get<T>();
            if (!ReferenceEquals(found, null)) return found;
        }

        return null;
    }

    /// <summary>Adds all components of a class or interface on this object to a list.</summary>
    public void GetAll<T>(List<T> into) where T : class
    {
        foreach (var component in Components)
        {
            if (component is T wanted && !component.IsDestroyed) into.Add(wanted);
        }
    }

    /// <summary>Adds all of this object and everything below it to a list, in tree order.</summary>
    public void GetAllBelow<T>(List<T> into, bool includeInactive = false) where T : class
    {
        if (!includeInactive && !IsActive) return;
        GetAll(into);
        foreach (var child in Children) child.GetAllBelow(into, includeInactive);
    }

    public List<T> GetAllBelow<T>(bool includeInactive = false) where T : class
    {
        var list = new List<T>();
        GetAllBelow(list, includeInactive);
        return list;
    }

    internal Component Attach(Component component)
    {
        ThrowIfDead();
        component.Owner = this;
        m_components.Add(component);
        if (component.Kind.HasMoved) m_hasMovedListeners = true;
        if (component is ILayoutPlace place)
        {
            m_layoutPlace = place;
            place.OnAttached();
        }

        if (!IsActive) return component;
        Lifecycle.Create(component);
        if (component.IsActiveAndEnabled) Lifecycle.Enable(component);
        return component;
    }

    internal void Forget(Component component)
    {
        m_components.Remove(component);
        if (ReferenceEquals(component, m_layoutPlace)) m_layoutPlace = null;
    }

    internal void AddComponentsBelow(List<Component> list)
    {
        list.AddRange(m_components);
        foreach (var child in Children) child.AddComponentsBelow(list);
    }
}
