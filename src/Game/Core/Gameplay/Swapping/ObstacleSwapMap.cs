namespace Core.Gameplay;

/// <summary>Which kind of toy stands in for which, in one level on one pass.</summary>
public sealed class ObstacleSwapMap
{
    readonly IReadOnlyDictionary<string, string> m_familyToTarget;
    readonly Func<string, bool>? m_idExists;

    public ObstacleSwapMap(
        IReadOnlyDictionary<string, string>? familyToTarget, Func<string, bool>? idExists, int levelIndex, int loopIndex)
    {
        m_familyToTarget = familyToTarget ?? new Dictionary<string, string>();
        m_idExists = idExists;
        LevelIndex = levelIndex;
        LoopIndex = loopIndex;
        Remapper = Remap;
    }

    public Func<string, string> Remapper { get; }

    public int LevelIndex { get; }

    public int LoopIndex { get; }

    /// <summary>The same size of the other kind; the id itself where there is none.</summary>
    public string Remap(string id)
    {
        if (string.IsNullOrEmpty(id)) return id;
        ObstacleSwapFamily.Split(id, out string family, out string size);
        if (!m_familyToTarget.TryGetValue(family, out string? target) || target == family) return id;
        string candidate = target + size;
        return m_idExists == null || m_idExists(candidate) ? candidate : id;
    }

    public string Describe() => string.Join(", ", m_familyToTarget.Select(static pair => $"{pair.Key}\u2192{pair.Value}"));
}
