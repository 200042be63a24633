using System.Numerics;
using Engine.UI;

namespace Core.UI;

/// <summary>
/// An endless carousel of pages that moves on by itself and can be dragged. Every active child of the content is a page.
/// It sits on the viewport or above it, to receive the touches.
/// </summary>
public sealed partial class AutoSlider : Component
{
    /// <summary>A slide that runs this much longer than it should is stopped.</summary>
    const float SlideTimeoutGrace = 0.5f;

    [Authored] Rect? m_viewport;
    [Authored] Rect? m_content;

    /// <summary>Keeps touches off the pages while they move.</summary>
    [Authored] CanvasGroup? m_contentGroup;

    [Authored] SlideMode m_slideMode = SlideMode.Loop;
    [Authored] float m_slideInterval = 2;
    [Authored] float m_slideDuration = 0.35f;
    [Authored] JTEase m_slideEase = JTEase.OutCubic;

    readonly List<Component> m_lockOwners = [];
    float m_timer;
    float m_slideElapsed;
    bool m_autoSlideSpent;
    TweenHandle m_slideTween;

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

    public int PageCount => m_pages.Count;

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

    [Callable]
    public void Next() => SlideBy(1);

    [Callable]
    public void Previous() => SlideBy(-1);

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

    void SetCurrentPage(int page)
    {
        bool changed = page != CurrentPageIndex;
        CurrentPageIndex = page;
        UpdateIndicators(page);
        if (changed) PageChanged?.Invoke(page);
    }

    void SnapTo(int page)
    {
        CurrentPageIndex = page;
        ComeToRest();
        PageChanged?.Invoke(page);
    }

    void SetPagesTouchable(bool touchable)
    {
        if (m_contentGroup != null) m_contentGroup.BlocksTouches = touchable;
    }

    /// <summary>Draws nothing, and only catches the touches on the viewport.</summary>
    sealed class TouchSurface : Graphic;
}
