namespace Engine.UI.Painting;

/// <summary>The table of canvas groups and their effective opacities. Index 0 means no group.</summary>
sealed class GroupAlphas
{
    readonly List<(CanvasGroup? Group, int Parent)> m_groups = [(null, 0)];
    readonly List<float> m_alphas = [1];
    readonly List<bool> m_changed = [false];
    int m_version = -1;

    public float this[int group] => m_alphas[group];

    public void Clear()
    {
        m_groups.RemoveRange(1, m_groups.Count - 1);
        m_alphas.RemoveRange(1, m_alphas.Count - 1);
        m_changed.RemoveRange(1, m_changed.Count - 1);
        m_version = -1;
    }

    public int Add(CanvasGroup group, int parent)
    {
        m_groups.Add((group, parent));
        m_alphas.Add(1);
        m_changed.Add(true);
        return m_groups.Count - 1;
    }

    /// <summary>A group that can't be seen for now.</summary>
    public int AddHidden()
    {
        m_groups.Add((null, 0));
        m_alphas.Add(0);
        m_changed.Add(true);
        return m_groups.Count - 1;
    }

    public bool HasChanged(int group) => m_changed[group];

    /// <summary>Reads the groups anew. False if none of them changed since the last call.</summary>
    public bool Update()
    {
        if (m_version == CanvasGroup.Version) return false;
        m_version = CanvasGroup.Version;
        for (int i = 1; i < m_groups.Count; i++)
        {
            var (group, parent) = m_groups[i];
            float alpha = group != null ? group.Alpha * m_alphas[parent] : 0;
            m_changed[i] = alpha != m_alphas[i];
            m_alphas[i] = alpha;
        }

        return true;
    }
}
