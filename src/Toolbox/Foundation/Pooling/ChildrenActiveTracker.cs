namespace Foundation;

/// <summary>Restores the initial active state of the direct children each time its object is enabled.</summary>
public sealed class ChildrenActiveTracker : Component
{
    readonly List<(SceneObject Child, bool InitialActive)> m_children = [];

    public override void OnCreate()
    {
        CollectChildren();
        if (!Enabled) HideChildren();
    }

    /// <summary>Takes the present children, as they are switched now, for the ones to restore.</summary>
    public void CollectChildren()
    {
        m_children.Clear();
        foreach (var child in Owner.Children) m_children.Add((child, child.ActiveSelf));
    }

    public override void OnEnable()
    {
        foreach (var (child, initialActive) in m_children)
        {
            if (child != null) child.SetActive(initialActive);
        }
    }

    public override void OnDisable() => HideChildren();

    void HideChildren()
    {
        foreach (var (child, _) in m_children)
        {
            if (child != null) child.SetActive(false);
        }
    }
}
