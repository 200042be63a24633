using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Engine.UI;
using Engine.UI.Events;

namespace Core.UI;

/// <summary>
/// An endless carousel of pages that moves on by itself and can be dragged. Every active child of the content is a page.
/// It sits on the viewport or above it, to receive the touches.
/// </summary>
public sealed class AutoSlider : Component, IPointerEnter, IPointerExit, IPointerDown, IPointerUp, IBeginDrag, IDrag, IEndDrag
{
    /// <summary>A slide that runs this much longer than it should is stopped.</summary>
    const float SlideTimeoutGrace = 0.5f;

    /// <summary>A release is a flick only if the finger moved within this time.</summary>
    const float FlickMaxIdleSeconds = 0.1f;

    const float MinSnapDurationFraction = 0.3f;
    const int MaxPagesPerMove = 64;

    [Authored] Rect? m_viewport;
    [Authored] Rect? m_content;

    /// <summary>Keeps touches off the pages while they move.</summary>
    [Authored] CanvasGroup? m_contentGroup;

    [Authored] SlideMode m_slideMode = SlideMode.Loop;
    [Authored] float m_slideInterval = 2;
    [Authored] float m_slideDuration = 0.35f;
    [Authored] JTEase m_slideEase = JTEase.OutCubic;
    [Authored] bool m_dragEnabled = true;

    /// <summary>Canvas units a second that turn the page however short the drag was; 0 for never.</summary>
    [Authored] float m_flickSpeed = 800;

    /// <summary>The width that the pages are made for; in a narrower viewport they shrink. 0 never scales them.</summary>
    [Authored] float m_pageDesignWidth;

    /// <summary>Holds one dot for each page.</summary>
    [Authored] Rect? m_indicatorContainer;

    [Authored] Image? m_indicatorTemplate;
    [Authored] Sprite? m_activeIndicatorSprite;
    [Authored] Sprite? m_inactiveIndicatorSprite;
    [Authored] bool m_sizeIndicatorsToSprite;
    [Authored] float m_activeIndicatorScale = 1.2f;
    [Authored] Color m_inactiveIndicatorTint = Color.White;
    [Authored] bool m_hideIndicatorsForSinglePage = true;

    readonly PageRow m_row = new();
    readonly List<Image> m_indicators = [];
    readonly List<Component> m_lockOwners = [];
    float m_timer;
    float m_slideElapsed;
    bool m_autoSlideSpent;
    TweenHandle m_slideTween;

    bool m_pointerHeld;
    int m_dragPointerId;
    float m_dragStartLocalX;
    float m_dragStartContentX;
    float m_dragLastLocalX;
    double m_dragLastMoveTime;
    float m_dragVelocity;

    public enum SlideMode
    {
        Loop = 0,

        /// <summary>One slide each time the carousel is enabled.</summary>
        Once = 1,

        Manual = 2,
    }

    /// <summary>How the open page was reached.</summary>
    public enum Positioning
    {
        Initial = 0,
        Manual = 1,
        Auto = 2,
    }

    /// <summary>Raised when a slide starts, when a drag passes a whole page, and by every jump, even to the open page.</summary>
    public event Action<int>? PageChanged;

    public int CurrentPageIndex { get; private set; }

    public int PageCount => m_row.Count;

    public bool IsSliding { get; private set; }

    public bool IsDragging { get; private set; }

    public Positioning LastPositioning { get; private set; }

    /// <summary>Owners that are destroyed or inactive no longer count.</summary>
    public bool IsLocked
    {
        get
        {
            m_lockOwners.RemoveAll(static owner => owner == null || !owner.Owner.IsActive);
            return m_lockOwners.Count > 0;
        }
    }

    public SlideMode Mode
    {
        get => m_slideMode;
        set => (m_slideMode, m_autoSlideSpent, m_timer) = (value, false, 0);
    }

    float RestX => m_row.RestX(CurrentPageIndex);

    /// <summary>How far the content is to the right of its rest.</summary>
    float ContentOffset => m_content!.AnchoredPosition.X - RestX;

    public static AutoSlider? FindFor(Component? element) =>
        element != null ? element.Owner.GetAbove<AutoSlider>(includeInactive: true) : null;

    public override void OnEnable()
    {
        if (m_dragEnabled && m_viewport != null && m_viewport.Get<Graphic>() == null) m_viewport.Owner.Add<TouchSurface>();
        Rebuild(keepCurrentPage: false);
        Canvases.WillDraw -= SyncBeforeFirstDraw;
        Canvases.WillDraw += SyncBeforeFirstDraw;
    }

    public override void OnUpdate()
    {
        if (m_viewport == null || m_content == null) return;
        SyncLayout();
        if (IsLocked || IsDragging || m_pointerHeld) m_timer = 0;
        else if (IsSliding) WatchSlide();
        else CountToNextSlide();
    }

    public override void OnDisable()
    {
        Canvases.WillDraw -= SyncBeforeFirstDraw;
        m_pointerHeld = false;
        StopMoving();
        m_lockOwners.Clear();
    }

    public void OnPointerEnter(PointerEvent e) => m_timer = 0;

    public void OnPointerExit(PointerEvent e) => m_timer = 0;

    public void OnPointerDown(PointerEvent e) => (m_timer, m_pointerHeld) = (0, true);

    public void OnPointerUp(PointerEvent e) => (m_timer, m_pointerHeld) = (0, false);

    public void OnBeginDrag(PointerEvent e)
    {
        if (!m_dragEnabled || IsLocked || IsDragging || PageCount < 2) return;
        if (!m_viewport!.TryFromScreen(e.Position, out var point)) return;

        // A drag interrupts a running slide at the content's current position.
        m_slideTween.Kill();
        (IsSliding, IsDragging, LastPositioning) = (false, true, Positioning.Manual);
        (m_dragPointerId, m_dragStartLocalX, m_dragLastLocalX) = (e.Id, point.X, point.X);
        (m_dragStartContentX, m_dragVelocity, m_dragLastMoveTime) = (m_content!.AnchoredPosition.X, 0, Time.UnscaledNow);
        SetPagesTouchable(false);
        m_timer = 0;
    }

    public void OnDrag(PointerEvent e)
    {
        if (!IsDragging || e.Id != m_dragPointerId || !m_viewport!.TryFromScreen(e.Position, out var point)) return;
        float elapsed = (float)(Time.UnscaledNow - m_dragLastMoveTime);
        if (elapsed > 0.0001f)
        {
            m_dragVelocity += ((point.X - m_dragLastLocalX) / elapsed - m_dragVelocity) * 0.5f;
            (m_dragLastLocalX, m_dragLastMoveTime) = (point.X, Time.UnscaledNow);
        }

        m_content!.AnchoredPosition = new Vector2(m_dragStartContentX + point.X - m_dragStartLocalX, 0);
        FollowDrag();
    }

    public void OnEndDrag(PointerEvent e)
    {
        if (!IsDragging || e.Id != m_dragPointerId) return;
        (m_timer, IsDragging) = (0, false);
        int direction = DirectionOnRelease();
        int page = direction != 0 ? BringNeighbour(direction) : CurrentPageIndex;
        float way = MathF.Abs(m_content!.AnchoredPosition.X - m_row.RestX(page));
        float share = m_row.PageWidth > 0 ? Math.Clamp(way / m_row.PageWidth, MinSnapDurationFraction, 1) : 1;
        StartSlide(page, m_slideDuration * share);
    }

    [Callable]
    public void Next() => SlideBy(1);

    [Callable]
    public void Previous() => SlideBy(-1);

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
        var open = m_row.At(CurrentPageIndex);
        if (!keepCurrentPage) (LastPositioning, m_autoSlideSpent) = (Positioning.Initial, false);
        m_row.Collect(m_content);
        m_row.Measure(m_viewport, m_pageDesignWidth);
        RebuildIndicators();
        int kept = open != null ? m_row.IndexOf(open) : -1;
        if (kept < 0) kept = Math.Min(CurrentPageIndex, PageCount - 1);
        SnapTo(keepCurrentPage ? Math.Max(kept, 0) : 0);
    }

    public void GoToPage(int page, bool animate)
    {
        if (page < 0 || page >= PageCount || IsDragging || IsLocked) return;
        if (animate)
        {
            SlideTo(page, page > CurrentPageIndex ? 1 : -1);
            return;
        }

        StopSlide();
        LastPositioning = Positioning.Auto;
        SnapTo(page);
    }

    /// <summary>Holds the carousel still until the owner releases it or goes away. An owner counts once.</summary>
    public void Lock(Component? owner)
    {
        if (owner == null)
        {
            Log.Warning($"[AutoSlider] '{Owner.Name}' was asked to lock without an owner — ignored. Pass the element doing the " +
                "locking, so the hold can be released and cannot outlive it.", this);
            return;
        }

        if (!m_lockOwners.Contains(owner)) m_lockOwners.Add(owner);
        StopMoving();
        ComeToRest();
    }

    public void Release(Component? owner)
    {
        if (owner == null) return;
        m_lockOwners.Remove(owner);
        m_timer = 0;
    }

    void SyncBeforeFirstDraw()
    {
        Canvases.WillDraw -= SyncBeforeFirstDraw;
        if (IsActiveAndEnabled && m_viewport != null && m_content != null) SyncLayout();
    }

    void SyncLayout()
    {
        if (m_row.IsOutdated(m_content!)) Rebuild(keepCurrentPage: true);
        if (Mathx.Approximately(m_viewport!.Width, m_row.PageWidth)) return;
        StopMoving();
        m_row.Measure(m_viewport, m_pageDesignWidth);
        ComeToRest();
    }

    void WatchSlide()
    {
        m_slideElapsed += TimeUtility.ClampedDeltaTime;
        if (m_slideElapsed > m_slideDuration + SlideTimeoutGrace) StopSlide();
    }

    void CountToNextSlide()
    {
        if (PageCount < 2 || m_slideMode == SlideMode.Manual || (m_slideMode == SlideMode.Once && m_autoSlideSpent)) return;
        m_timer += TimeUtility.ClampedDeltaTime;
        if (m_timer < m_slideInterval) return;
        m_autoSlideSpent = true;
        Next();
    }

    int Wrap(int page) => (page % PageCount + PageCount) % PageCount;

    void SlideBy(int direction)
    {
        if (PageCount >= 2) SlideTo(Wrap(CurrentPageIndex + direction), direction);
    }

    void SlideTo(int page, int direction)
    {
        if (IsSliding || IsDragging || IsLocked || page == CurrentPageIndex) return;
        if (page == Wrap(CurrentPageIndex + direction)) BringNeighbour(direction);
        LastPositioning = Positioning.Auto;
        StartSlide(page, m_slideDuration);
    }

    void StartSlide(int page, float duration)
    {
        (m_slideElapsed, IsSliding, m_slideTween) = (0, true, default);
        SetPagesTouchable(false);
        SetCurrentPage(page);
        if (!IsSliding || m_content == null) return; // a listener has stopped it
        if (MathF.Abs(ContentOffset) <= 0.5f) FinishSlide();
        else
        {
            m_slideTween = m_content.JTAnchoredPos(new Vector2(RestX, 0), duration, m_slideEase)
                .OnCompleted(this, static slider => slider.FinishSlide());
        }
    }

    void FinishSlide()
    {
        (IsSliding, m_slideTween) = (false, default);
        ComeToRest();
    }

    void StopSlide()
    {
        if (!IsSliding) return;
        m_slideTween.Kill();
        FinishSlide();
    }

    void StopMoving()
    {
        CancelDrag();
        StopSlide();
    }

    void ComeToRest()
    {
        m_row.PlaceAll();
        if (m_content != null) m_content.AnchoredPosition = new Vector2(RestX, 0);
        UpdateIndicators(CurrentPageIndex);
        SetPagesTouchable(true);
        m_timer = 0;
    }

    int BringNeighbour(int direction)
    {
        int page = Wrap(CurrentPageIndex + direction);
        m_row.PlaceBeside(page, CurrentPageIndex, direction);
        return page;
    }

    void SetCurrentPage(int page)
    {
        bool changed = page != CurrentPageIndex;
        CurrentPageIndex = page;
        UpdateIndicators(page);
        if (changed) Listeners.Notify(PageChanged, page);
    }

    void SnapTo(int page)
    {
        CurrentPageIndex = page;
        ComeToRest();
        Listeners.Notify(PageChanged, page);
    }

    void SetPagesTouchable(bool touchable)
    {
        if (m_contentGroup != null) m_contentGroup.BlocksTouches = touchable;
    }

    int DirectionOnRelease()
    {
        float velocity = Time.UnscaledNow - m_dragLastMoveTime <= FlickMaxIdleSeconds ? m_dragVelocity : 0;
        float offset = ContentOffset;
        if (m_flickSpeed > 0 && velocity <= -m_flickSpeed && offset <= 0) return 1;
        if (m_flickSpeed > 0 && velocity >= m_flickSpeed && offset >= 0) return -1;
        return MathF.Abs(offset) > m_row.PageWidth / 2 ? -MathF.Sign(offset) : 0;
    }

    /// <summary>Keeps a neighbour in the gap that the drag opens, and turns the page whenever a whole one has gone by.</summary>
    void FollowDrag()
    {
        int highlighted = CurrentPageIndex;
        for (int pass = 0; pass < MaxPagesPerMove && !Mathx.Approximately(ContentOffset, 0); pass++)
        {
            float distance = MathF.Abs(ContentOffset);
            int neighbour = BringNeighbour(ContentOffset > 0 ? -1 : 1);
            if (distance > m_row.PageWidth / 2) highlighted = neighbour;
            if (distance < m_row.PageWidth) break;
            SetCurrentPage(neighbour);
            if (!IsDragging) return; // a listener has locked or rebuilt the carousel
        }

        UpdateIndicators(highlighted);
    }

    void CancelDrag()
    {
        if (!IsDragging) return;
        IsDragging = false;
        SetPagesTouchable(true);
    }

    void RebuildIndicators()
    {
        if (m_indicatorContainer == null || m_indicatorTemplate == null) return;
        var template = m_indicatorTemplate.Owner;
        template.SetActive(false);
        while (m_indicators.Count < PageCount)
        {
            var dot = template.Clone(m_indicatorContainer.Owner);
            dot.Name = template.Name;
            m_indicators.Add(dot.Get<Image>()!);
        }

        for (int i = 0; i < m_indicators.Count; i++) m_indicators[i].Owner.SetActive(i < PageCount);
        m_indicatorContainer.Owner.SetActive(PageCount > 1 || !m_hideIndicatorsForSinglePage);
    }

    void UpdateIndicators(int highlighted)
    {
        if (m_indicatorTemplate == null) return;
        for (int i = 0; i < m_indicators.Count; i++)
        {
            var dot = m_indicators[i];
            if (dot == null) continue;
            bool isOpen = i == highlighted;
            var sprite = isOpen ? m_activeIndicatorSprite : m_inactiveIndicatorSprite;
            SetIndicatorSprite(dot, sprite != null ? sprite : m_indicatorTemplate.Sprite);
            dot.Color = isOpen ? m_indicatorTemplate.Color : m_indicatorTemplate.Color * m_inactiveIndicatorTint;
            dot.Owner.LocalScale = new Vector3(isOpen ? m_activeIndicatorScale : 1);
        }
    }

    void SetIndicatorSprite(Image dot, Sprite? sprite)
    {
        if (dot.Sprite == sprite) return;
        dot.Sprite = sprite;
        if (m_sizeIndicatorsToSprite && sprite != null) dot.SetNativeSize();
    }

    /// <summary>Draws nothing, and only catches the touches on the viewport.</summary>
    sealed class TouchSurface : Graphic;
}
