using System.Numerics;
using Engine.UI;

namespace Core.UI;

/// <summary>
/// The pages of an <see cref="AutoSlider"/>, in slots one viewport width apart. At rest each page is in the slot of its index; a
/// page that is moved to another slot is what makes the row endless.
/// </summary>
sealed class PageRow
{
    readonly List<Rect> m_pages = [];
    readonly List<int> m_slots = [];
    readonly Dictionary<Rect, PageRest> m_restStates = [];
    float m_scale = 1;

    public int Count => m_pages.Count;

    public float PageWidth { get; private set; }

    public Rect? At(int index) => m_pages.ElementAtOrDefault(index);

    public int IndexOf(Rect page) => m_pages.IndexOf(page);

    /// <summary>Where the content stands when that page is open.</summary>
    public float RestX(int index) => Count > 0 ? -PageWidth * m_slots[index] : 0;

    /// <summary>The content's active children aren't those that were collected last.</summary>
    public bool IsOutdated(Rect content)
    {
        int count = 0;
        foreach (var child in content.Owner.Children)
        {
            var page = AsPage(child);
            if (page != null && (count == Count || m_pages[count++] != page)) return true;
        }

        return count != Count;
    }

    public void Collect(Rect content)
    {
        m_pages.Clear();
        m_slots.Clear();
        foreach (var child in content.Owner.Children)
        {
            var page = AsPage(child);
            if (page == null) continue;
            m_slots.Add(Count);
            m_pages.Add(page);
            m_restStates.TryAdd(page, new PageRest(page.AnchoredPosition, child.LocalScale));
        }

        foreach (var page in m_restStates.Keys)
        {
            if (page.IsDestroyed) m_restStates.Remove(page);
        }
    }

    /// <param name="designWidth">In a narrower viewport the pages shrink; 0 never scales them.</param>
    public void Measure(Rect viewport, float designWidth)
    {
        PageWidth = viewport.Width;
        m_scale = designWidth > 0 && PageWidth > 0 ? MathF.Min(1, PageWidth / designWidth) : 1;
    }

    public void PlaceAll()
    {
        for (int i = 0; i < Count; i++) Place(i, i);
    }

    /// <summary>Puts one page before (-1) or after (1) another.</summary>
    public void PlaceBeside(int index, int other, int direction) => Place(index, m_slots[other] + direction);

    static Rect? AsPage(SceneObject child) => child != null && child.ActiveSelf ? Rect.Of(child) : null;

    void Place(int index, int slot)
    {
        m_slots[index] = slot;
        var page = m_pages[index];
        if (page == null) return;
        var rest = m_restStates[page];
        page.AnchoredPosition = new Vector2(PageWidth * slot, 0) + rest.Position * m_scale;
        page.Owner.LocalScale = rest.Scale * new Vector3(m_scale, m_scale, 1);
    }

    /// <summary>A page's authored placement.</summary>
    readonly record struct PageRest(Vector2 Position, Vector3 Scale);
}
