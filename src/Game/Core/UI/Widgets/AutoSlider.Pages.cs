using System.Numerics;
using Engine.Maths;
using Engine.UI;

namespace Core.UI;

/// <summary>Where the pages stand: in slots, one viewport width apart. At rest each page is in the slot of its index.</summary>
public sealed partial class AutoSlider
{
    /// <summary>The width that the pages are made for; in a narrower viewport they shrink. 0 never scales them.</summary>
    [Authored] float m_pageDesignWidth;

    readonly List<Rect> m_pages = [];
    readonly List<int> m_slots = [];
    readonly Dictionary<Rect, PageRest> m_restStates = [];
    float m_pageWidth;
    float m_pageScale = 1;

    float RestX => PageCount > 0 ? -m_pageWidth * m_slots[CurrentPageIndex] : 0;

    /// <summary>How far the content is to the right of its rest.</summary>
    float ContentOffset => m_content!.AnchoredPosition.X - RestX;

    /// <summary>Collects the pages and dots again, and jumps to the first page or the one that was open.</summary>
    public void Rebuild(bool keepCurrentPage)
    {
        if (m_viewport == null || m_content == null)
        {
            Log.Warning($"[AutoSlider] '{Owner.Name}' has no viewport/content wired — nothing to slide.", this);
            Enabled = false;
            return;
        }

        StopMoving();
        var open = m_pages.ElementAtOrDefault(CurrentPageIndex);
        if (!keepCurrentPage) (LastPositioning, m_autoSlideSpent) = (Positioning.Initial, false);
        CollectPages(m_content);
        MeasureViewport(m_viewport);
        RebuildIndicators();
        int kept = open != null ? m_pages.IndexOf(open) : -1;
        if (kept < 0) kept = Math.Min(CurrentPageIndex, PageCount - 1);
        SnapTo(keepCurrentPage ? Math.Max(kept, 0) : 0);
    }

    void SyncBeforeFirstDraw()
    {
        Canvases.WillDraw -= SyncBeforeFirstDraw;
        if (IsActiveAndEnabled && m_viewport != null && m_content != null) SyncLayout();
    }

    void SyncLayout()
    {
        if (HavePagesChanged(m_content!)) Rebuild(keepCurrentPage: true);
        if (Mathx.Approximately(m_viewport!.Width, m_pageWidth)) return;
        StopMoving();
        MeasureViewport(m_viewport);
        ComeToRest();
    }

    static Rect? AsPage(SceneObject child) => child != null && child.ActiveSelf ? Rect.Of(child) : null;

    bool HavePagesChanged(Rect content)
    {
        int count = 0;
        foreach (var child in content.Owner.Children)
        {
            var page = AsPage(child);
            if (page != null && (count == PageCount || m_pages[count++] != page)) return true;
        }

        return count != PageCount;
    }

    void CollectPages(Rect content)
    {
        m_pages.Clear();
        m_slots.Clear();
        foreach (var child in content.Owner.Children)
        {
            var page = AsPage(child);
            if (page == null) continue;
            m_slots.Add(PageCount);
            m_pages.Add(page);
            m_restStates.TryAdd(page, new PageRest(page.AnchoredPosition, child.LocalScale));
        }

        foreach (var page in m_restStates.Keys)
        {
            if (page.IsDestroyed) m_restStates.Remove(page);
        }
    }

    void MeasureViewport(Rect viewport)
    {
        m_pageWidth = viewport.Width;
        m_pageScale = m_pageDesignWidth > 0 && m_pageWidth > 0 ? MathF.Min(1, m_pageWidth / m_pageDesignWidth) : 1;
    }

    void ComeToRest()
    {
        for (int i = 0; i < PageCount; i++) PlacePage(i, i);
        if (m_content != null) m_content.AnchoredPosition = new Vector2(RestX, 0);
        UpdateIndicators(CurrentPageIndex);
        SetPagesTouchable(true);
        m_timer = 0;
    }

    /// <summary>Puts the page after or before the open one beside it, which is what makes the row endless.</summary>
    int BringNeighbour(int direction)
    {
        int page = Wrap(CurrentPageIndex + direction);
        PlacePage(page, m_slots[CurrentPageIndex] + direction);
        return page;
    }

    void PlacePage(int index, int slot)
    {
        m_slots[index] = slot;
        var page = m_pages[index];
        if (page == null) return;
        var rest = m_restStates[page];
        page.AnchoredPosition = new Vector2(m_pageWidth * slot, 0) + rest.Position * m_pageScale;
        page.Owner.LocalScale = rest.Scale * new Vector3(m_pageScale, m_pageScale, 1);
    }

    /// <summary>A page's authored placement.</summary>
    readonly record struct PageRest(Vector2 Position, Vector3 Scale);
}
