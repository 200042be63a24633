using Engine.Logging;

namespace Engine.Objects;

public sealed partial class SceneObject
{
    /// <summary>Tells components on and below this object that they hang under another parent.</summary>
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
