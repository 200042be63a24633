using System.Numerics;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Layout;

namespace Core.LiveOps;

/// <summary>
/// Keeps the buttons of one menu column in order. Other children of the column stay where they are. While the player can press a
/// button none changes its place: one that goes leaves a gap, and one that comes fills a gap or stands last.
/// </summary>
public sealed class LiveOpsButtonHierarchy(SceneObject? content, LiveOpsButtonKind columnKind)
{
    const float RefreshIntervalSeconds = 1;

    readonly List<Entry> m_entries = [];
    readonly List<int> m_slots = [];
    readonly List<SceneObject> m_order = [];
    readonly HashSet<LiveOpsButtonId> m_reportedMisplaced = [];

    /// <summary>What the player has seen, from the top.</summary>
    readonly List<SceneObject> m_places = [];

    readonly List<SceneObject> m_gaps = [];
    double m_nextRefreshTime;

    /// <summary>Whether the column's layout gives this child a place.</summary>
    public static bool HasPlace(SceneObject? child) =>
        child != null && child.ActiveSelf && !(child.TryGet<LayoutElement>(out var element) && element.IgnoreLayout);

    public bool IsGap(SceneObject child) => m_gaps.Contains(child);

    /// <summary>Sorts once a second, and when a button has come or gone.</summary>
    /// <param name="isInReach">The player may be about to press a button.</param>
    public void Tick(bool isInReach)
    {
        if (content == null) return;
        bool hasChanged = HasChanged(content);
        if (isInReach && hasChanged) KeepPlaces(content);
        else if (!isInReach && (hasChanged || m_gaps.Count > 0 || Time.UnscaledNow >= m_nextRefreshTime)) Apply();
    }

    public void Apply()
    {
        if (content == null) return;
        m_nextRefreshTime = Time.UnscaledNow + RefreshIntervalSeconds;
        foreach (var gap in m_gaps) gap.Destroy();
        m_gaps.Clear();
        CollectEntries(content);
        m_entries.Sort(CompareEntries);
        m_order.Clear();
        foreach (var entry in m_entries) m_order.Add(entry.Button);
        PutIntoSlots(content);

        m_places.Clear();
        foreach (var child in content.Children)
        {
            if (HasPlace(child)) m_places.Add(child);
        }
    }

    bool HasChanged(SceneObject column)
    {
        int place = 0;
        for (int i = 0; i < column.ChildCount; i++)
        {
            if (!HasPlace(column.Child(i))) continue;
            if (place == m_places.Count || !ReferenceEquals(column.Child(i), m_places[place])) return true;
            place++;
        }

        return place != m_places.Count;
    }

    void KeepPlaces(SceneObject column)
    {
        Queue<SceneObject> newcomers = [];
        foreach (var child in column.Children)
        {
            if (HasPlace(child) && !m_places.Contains(child)) newcomers.Enqueue(child);
        }

        m_gaps.RemoveAll(gap =>
        {
            if (newcomers.Count == 0) return false;
            m_places[m_places.IndexOf(gap)] = newcomers.Dequeue();
            gap.Destroy();
            return true;
        });
        for (int i = 0; i < m_places.Count; i++)
        {
            if (!HasPlace(m_places[i])) m_places[i] = newcomers.Count > 0 ? newcomers.Dequeue() : AddGap(column);
        }

        m_places.AddRange(newcomers);
        while (m_places.Count > 0 && m_gaps.Remove(m_places[^1]))
        {
            m_places[^1].Destroy();
            m_places.RemoveAt(m_places.Count - 1);
        }

        m_slots.Clear();
        for (int i = 0; i < column.ChildCount; i++)
        {
            if (HasPlace(column.Child(i))) m_slots.Add(i);
        }

        m_order.Clear();
        m_order.AddRange(m_places);
        PutIntoSlots(column);
    }

    /// <summary>As large as the buttons of the column, which are all alike.</summary>
    SceneObject AddGap(SceneObject column)
    {
        var gap = new SceneObject("Gap");
        gap.Add<Rect>().SizeDelta = m_places.Find(HasPlace) is var button && button != null ? button.Get<Rect>()!.Size : Vector2.Zero;
        gap.SetParent(column, keepWorldPlace: false);
        m_gaps.Add(gap);
        return gap;
    }

    /// <summary>Moving one child shifts the others, so the whole order is worked out first and then written from the top.</summary>
    void PutIntoSlots(SceneObject column)
    {
        SceneObject[] children = [.. column.Children];
        for (int i = 0; i < m_order.Count; i++) children[m_slots[i]] = m_order[i];
        for (int i = 0; i < children.Length; i++)
        {
            if (!ReferenceEquals(column.Child(i), children[i])) children[i].SiblingIndex = i;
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
