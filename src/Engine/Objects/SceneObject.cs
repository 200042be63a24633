namespace Engine.Objects;

/// <summary>
/// A node of a scene's tree: a name, a transform, children and components. An object outside of any scene is a template: inert,
/// to be cloned.
/// </summary>
public sealed partial class SceneObject : EngineObject
{
    int m_layer;

    /// <summary>Makes an object at the top of the active scene, or below a parent.</summary>
    public SceneObject(string name, SceneObject? parent = null)
    {
        Name = name;
        if (parent != null) SetParent(parent, keepWorldPlace: false);
        else Scenes.Active.Adopt(this);
    }

    SceneObject(string name, bool activeSelf)
    {
        Name = name;
        ActiveSelf = activeSelf;
    }

    /// <summary>The scene whose tree holds the object; null for a template.</summary>
    public Scene? Scene { get; private set; }

    /// <summary>One of 32 groups that cameras, lights and physics tell apart; see <see cref="Layers"/>.</summary>
    public int Layer
    {
        get => m_layer;
        set
        {
            ThrowIfDead();
            if (m_layer == value) return;
            m_layer = value;
            LayerVersion++;
        }
    }

    public string Tag { get; set; } = "";

    /// <summary>Incremented when the layer changes, so that a cached copy can tell that it is stale.</summary>
    internal int LayerVersion { get; private set; }

    /// <summary>Makes an inert object outside of any scene, to be filled and then cloned.</summary>
    public static SceneObject CreateTemplate(string name, bool activeSelf = true) => new(name, activeSelf);

    internal override void MarkDestroyed()
    {
        base.MarkDestroyed();
        foreach (var child in m_children) child.MarkDestroyed();
        foreach (var component in m_components) component.MarkDestroyed();

        // If the parent is destroyed too, the object stays its child and is torn down with it.
        if (ReferenceEquals(m_parent, null)) Scene?.Forget(this);
        else if (!m_parent.IsDestroyed) m_parent.m_children.Remove(this);
    }

    internal override void TearDown()
    {
        SetActiveBelow(false);
        Lifecycle.Deactivate(this);
        DestroyComponentsAndChildren();
    }

    void DestroyComponentsAndChildren()
    {
        for (int i = m_components.Count - 1; i >= 0 && i < m_components.Count; i--) m_components[i].DestroyNow();
        for (int i = m_children.Count - 1; i >= 0 && i < m_children.Count; i--) m_children[i].DestroyComponentsAndChildren();
        base.TearDown();
    }
}
