using Engine.Logging;

namespace Engine.Objects;

public sealed partial class SceneObject
{
    /// <summary>
    /// Calls a method by name on every component of this object that has one marked with <see cref="CallableAttribute"/>.
    /// No receiver is required. Components that haven't been created yet are skipped.
    /// </summary>
    public void Send(string method, object? argument = null)
    {
        foreach (var component in m_components.ToArray()) Send(component, method, argument);
    }

    /// <summary>As <see cref="Send(string, object?)"/>, to this object and everything below it.</summary>
    public void SendBelow(string method, object? argument = null)
    {
        var components = new List<Component>();
        AddComponentsBelow(components);
        foreach (var component in components) Send(component, method, argument);
    }

    /// <summary>As <see cref="Send(string, object?)"/>, to this object and all above it.</summary>
    public void SendAbove(string method, object? argument = null)
    {
        for (var o = this; !ReferenceEquals(o, null); o = o.m_parent) o.Send(method, argument);
    }

    static void Send(Component component, string method, object? argument)
    {
        if (component.IsDestroyed || !component.IsCreated) return;
        var callable = CallableMethod.Find(component.GetType(), method, argument?.GetType());
        if (callable == null) return;
        try { callable.Invoke(component, argument); }
        catch (Exception e) { EngineLog.CallbackFailed(component, method, e); }
    }

    /// <summary>Notifies the components on and below this object that a parent has changed.</summary>
    void NotifyParentChanged()
    {
        foreach (var component in Components)
        {
            if (component is not IParentChanged listener || component.IsDestroyed) continue;
            try { listener.OnParentChanged(); }
            catch (Exception e) { EngineLog.CallbackFailed(component, nameof(IParentChanged.OnParentChanged), e); }
        }

        foreach (var child in Children) child.NotifyParentChanged();
    }
}
