namespace Core.Economy;

/// <summary>The ids of the latest grants, saved across restarts and synced between devices, so that none is paid twice.</summary>
sealed class GrantRing
{
    const int Size = 64;

    /// <summary>The oldest first.</summary>
    readonly SavedState<List<string>> m_ids = new("economy_grant_ring", "[EconomyService]");

    public bool Contains(string id) => m_ids.Value.Contains(id);

    public void Add(string id)
    {
        var ids = m_ids.Value;
        ids.Add(id);
        if (ids.Count > Size) ids.RemoveRange(0, ids.Count - Size);
        m_ids.Save();
    }

    /// <summary>Takes back the id of a grant that wasn't paid after all.</summary>
    public void Remove(string id)
    {
        if (m_ids.Value.Remove(id)) m_ids.Save();
    }

    /// <summary>Reads the ids anew after the save was replaced.</summary>
    public void Reload() => m_ids.Load();
}
