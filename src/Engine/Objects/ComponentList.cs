namespace Engine.Objects;

/// <summary>
/// Components sorted by execution order, then by age. A pass iterates over a snapshot; additions and removals take effect in the
/// next pass. Unchanged lists cost nothing.
/// </summary>
sealed class ComponentList
{
    readonly List<Component> m_components = [];
    Component[] m_snapshot = [];
    int m_snapshotCount;
    bool m_changed;

    public int Count => m_components.Count;

    /// <summary>By execution order, then by age.</summary>
    public static int Compare(Component a, Component b) =>
        a.Kind.Order != b.Kind.Order ? a.Kind.Order.CompareTo(b.Kind.Order) : a.InstanceId.CompareTo(b.InstanceId);

    public void Add(Component component)
    {
        int at = Find(component);
        if (at >= 0) return;
        m_components.Insert(~at, component);
        m_changed = true;
    }

    public void Remove(Component component)
    {
        int at = Find(component);
        if (at < 0) return;
        m_components.RemoveAt(at);
        m_changed = true;
    }

    public ReadOnlySpan<Component> Snapshot()
    {
        if (m_changed)
        {
            m_changed = false;

            // A nested pass may still be reading the old array, so it is replaced rather than overwritten.
            m_snapshot = new Component[Math.Max(m_components.Count, 4)];
            m_components.CopyTo(m_snapshot);
            m_snapshotCount = m_components.Count;
        }

        return m_snapshot.AsSpan(0, m_snapshotCount);
    }

    int Find(Component component)
    {
        int low = 0, high = m_components.Count - 1;
        while (low <= high)
        {
            int middle = (low + high) / 2;
            int order = Compare(m_components[middle], component);
            if (order == 0) return middle;
            if (order < 0) low = middle + 1;
            else high = middle - 1;
        }

        return ~low;
    }
}
