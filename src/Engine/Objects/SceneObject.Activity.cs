namespace Engine.Objects;

public sealed partial class SceneObject
{
    /// <summary>The object's own switch.</summary>
    public bool ActiveSelf { get; private set; } = true;

    /// <summary>The object and everything above it are switched on, and it belongs to a scene.</summary>
    public bool IsActive { get; private set; }

    /// <summary>Components below are enabled or disabled before the call returns.</summary>
    [Callable]
    public void SetActive(bool active)
    {
        ThrowIfDead();
        if (ActiveSelf == active) return;
        ActiveSelf = active;
        RefreshActive();
    }

    /// <summary>Recomputes the effective active state from the ancestors, and enables or disables what changed.</summary>
    void RefreshActive()
    {
        bool active = ActiveSelf && Scene is { IsBuilding: false } && (ReferenceEquals(m_parent, null) || m_parent.IsActive);
        if (active == IsActive) return;
        SetActiveBelow(active);
        if (active) Lifecycle.Activate(this);
        else Lifecycle.Deactivate(this);
    }

    void SetActiveBelow(bool active)
    {
        IsActive = active;
        foreach (var child in Children)
        {
            if (child.ActiveSelf && child.IsActive != active) child.SetActiveBelow(active);
        }
    }

    /// <summary>For a scene that has just been built: activates its roots in order.</summary>
    internal void BeginLife() => RefreshActive();
}
