using Engine.Loop;

namespace Core.LiveOps;

/// <summary>Keeps the buttons of one menu column in order. Other children of the column stay where they are.</summary>
public sealed class LiveOpsButtonHierarchy(SceneObject? content, LiveOpsButtonKind columnKind)
{
    const float RefreshIntervalSeconds = 1;

    readonly List<Entry> m_entries = [];
    readonly List<int> m_slots = [];
    readonly List<SceneObject> m_order = [];
    readonly HashSet<LiveOpsButtonId> m_reportedMisplaced = [];
    int m_lastIconCount;
    double m_nextRefreshTime;

    /// <summary>Sorts once a second, and when a button has come or gone.</summary>
    /// <param name="iconCount">Of the buttons alone: one that takes its spawner's place leaves the children as many.</param>
    public void Tick(int iconCount)
    {
        if (iconCount == m_lastIconCount && Time.UnscaledNow < m_nextRefreshTime) return;
        m_lastIconCount = iconCount;
        Apply();
    }

    public void Apply()
    {
        if (content == null) return;
        m_nextRefreshTime = Time.UnscaledNow + RefreshIntervalSeconds;
        CollectEntries(content);
        m_entries.Sort(CompareEntries);

        // Moving one child shifts the others, so the whole order is worked out first and then written from the top.
        m_order.Clear();
        foreach (var child in content.Children) m_order.Add(child);
        for (int i = 0; i < m_entries.Count; i++) m_order[m_slots[i]] = m_entries[i].Button;
        for (int i = 0; i < m_order.Count; i++)
        {
            if (!ReferenceEquals(content.Child(i), m_order[i])) m_order[i].SiblingIndex = i;
        }
    }

    void CollectEntries(SceneObject column)
    {
        m_entries.Clear();
        m_slots.Clear();
        for (int i = 0; i < column.ChildCount; i++)
        {
            var child = column.Child(i);
            if (child == null || !child.TryGet<ILiveOpsPrioritizedButton>(out var button)) continue;
            var source = button.PrioritySource;
            if (source != null) ReportIfMisplaced(source.ButtonId, child);
            m_entries.Add(new Entry(child, source != null, source?.ButtonId ?? default, source?.CalculatePriorityScore() ?? 0, i));
            m_slots.Add(i);
        }
    }

    void ReportIfMisplaced(LiveOpsButtonId id, SceneObject button)
    {
        var kind = LiveOpsButtonPriority.KindOf(id);
        if (kind == columnKind || !m_reportedMisplaced.Add(id)) return;
        Log.Warning($"[LiveOpsButtonHierarchy] {id} is a {kind} button but sits in the {columnKind} column — move it in " +
            "Canvas_MainMenu (events left, offers right).", button);
    }

    static int CompareEntries(Entry a, Entry b)
    {
        int order = a.HasSource && b.HasSource
            ? LiveOpsButtonPriority.Compare(a.Score, a.Id, b.Score, b.Id)
            : b.HasSource.CompareTo(a.HasSource);
        return order != 0 ? order : a.Index.CompareTo(b.Index);
    }

    readonly record struct Entry(SceneObject Button, bool HasSource, LiveOpsButtonId Id, double Score, int Index);
}
