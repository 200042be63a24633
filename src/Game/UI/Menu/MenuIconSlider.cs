using System.Numerics;
using Core.LiveOps;
using Engine.Loop;
using Engine.Maths;
using Engine.UI;
using Engine.UI.Events;
using Engine.UI.Layout;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>
/// A column of event or offer buttons on the home page. When they don't fit, it becomes a scrolling list on a rounded background,
/// the "pill".
/// </summary>
public sealed class MenuIconSlider : Component, IBeginDrag
{
    static readonly List<MenuIconSlider> s_instances = [];
    static readonly int?[] s_debugLimits = new int?[2];

    [Authored] Side m_side = Side.Left;
    [Authored] ScrollView? m_scrollRect;

    /// <summary>One child for each button, under a vertical layout.</summary>
    [Authored] Rect? m_content;

    [Authored] int m_maxPlainIcons = 6;
    [Authored] ClipRect? m_viewport;
    [Authored] Rect? m_pill;
    [Authored] Image? m_maskGraphic;
    [Authored] Mask? m_pillMask;
    [Authored] Rect? m_fadeTop;
    [Authored] Rect? m_fadeBottom;
    [Authored] Button? m_arrowUp;
    [Authored] Button? m_arrowDown;
    [Authored] float m_iconHeight = 220;

    /// <summary>How much of the next button shows below the last whole one.</summary>
    [Authored] float m_bottomPeek = 110;

    [Authored] float m_maxViewportHeight = 1400;

    /// <summary>The pill's margin on each side of the column, and above it.</summary>
    [Authored] Vector2 m_backgroundPadding = new(20, 13);

    [Authored] float m_fadeHeight = 170;
    [Authored] float m_arrowInset = 30;
    [Authored] float m_arrowScrollDuration = 0.25f;
    [Authored] Rect? m_collectIcons;
    [Authored] Rect? m_collectLabels;

    LiveOpsButtonHierarchy m_hierarchy = null!;
    VerticalLayout? m_layout;
    float m_viewportHeight;
    bool m_scrollingToTarget;
    float m_scrollTarget;
    float m_scrollSpeed;
    readonly List<(CollectFxLabel Label, SceneObject Button)> m_adoptedLabels = [];
    int m_collectLocks;
    bool m_warnedCollectFxMissing;

    public enum Side
    {
        Left = 0,
        Right = 1,
    }

    public Side ColumnSide => m_side;

    public LiveOpsButtonKind ButtonKind => m_side == Side.Left ? LiveOpsButtonKind.Event : LiveOpsButtonKind.Offer;

    /// <summary>The parent of the column's buttons.</summary>
    public Rect? Content => m_content;

    public bool IsSliderMode { get; private set; }

    /// <summary>The most buttons that are shown without scrolling.</summary>
    public int MaxPlainIcons
    {
        get => m_maxPlainIcons;
        set
        {
            m_maxPlainIcons = Math.Max(value, 1);
            if (IsSliderMode) LayOut();
        }
    }

    float PaddingTop => m_layout != null ? m_layout.Padding.Y : 0;

    float PaddingBottom => m_layout != null ? m_layout.Padding.W : 0;

    float Spacing => m_layout != null ? m_layout.Spacing : 0;

    float Pitch => m_iconHeight + Spacing;

    /// <summary>0 at the top of the list.</summary>
    float ScrollY
    {
        get => m_content!.AnchoredPosition.Y;
        set => m_content!.AnchoredPosition = m_content.AnchoredPosition with { Y = value };
    }

    /// <summary>Where the list will be once it has stopped.</summary>
    float PendingY => m_scrollingToTarget ? m_scrollTarget : ScrollY;

    float Overflow => m_content!.Height - m_viewportHeight;

    public bool IsCollectLocked => m_collectLocks > 0;

    /// <summary>The player sees the buttons, and may be about to press one.</summary>
    static bool IsInReach => UIController.Instance is var hub && hub != null && !hub.IsAnyBlockingUIShown
        && !hub.PastPicture.Owner.ActiveSelf && !hub.IsMenuRevealInProgress && !LoadingScreen.IsVisible && !Scenes.IsLoaded(Splash.SceneName);

    public static MenuIconSlider? Find(Side side) => s_instances.Find(column => column.m_side == side);

    public static MenuIconSlider? ColumnOf(SceneObject? button) =>
        button != null ? button.GetAbove<MenuIconSlider>(includeInactive: true) : null;

    public static int? GetDebugLimit(Side side) => s_debugLimits[(int)side];

    public static void SetDebugLimit(Side side, int? limit)
    {
        s_debugLimits[(int)side] = limit;
        var column = Find(side);
        if (limit != null && column != null) column.MaxPlainIcons = limit.Value;
    }

    public override void OnCreate()
    {
        FindParts();
        if (m_arrowUp != null) m_arrowUp.Clicked.Add(() => ScrollBySlots(-1));
        if (m_arrowDown != null) m_arrowDown.Clicked.Add(() => ScrollBySlots(1));
        m_hierarchy = new LiveOpsButtonHierarchy(m_content != null ? m_content.Owner : null, ButtonKind);
        MaxPlainIcons = GetDebugLimit(m_side) ?? m_maxPlainIcons;
        LayOut();
        ApplyMode(slider: false);
    }

    public override void OnEnable()
    {
        s_instances.Add(this);
        m_hierarchy.Apply();
    }

    public override void OnLateUpdate()
    {
        if (m_content == null) return;
        DropOrphanedLabels();
        if (!IsCollectLocked)
        {
            m_hierarchy.Tick(IsInReach);
            bool overflows = CountPlaces(withGaps: true) > m_maxPlainIcons;
            if (overflows != IsSliderMode) ApplyMode(overflows);
            if (IsSliderMode) StepScroll();
        }

        if (IsSliderMode) UpdateEnds();
    }

    public override void OnDisable() => s_instances.Remove(this);

    public int CountVisibleIcons() => CountPlaces(withGaps: false);

    int CountPlaces(bool withGaps)
    {
        if (m_content == null || !m_content.Owner.IsActive) return 0;
        int count = 0;
        foreach (var child in m_content.Owner.Children)
        {
            if (LiveOpsButtonHierarchy.HasPlace(child) && (withGaps || !m_hierarchy.IsGap(child))) count++;
        }

        return count;
    }

    void FindParts()
    {
        if (m_scrollRect == null) m_scrollRect = Get<ScrollView>();
        if (m_scrollRect != null && m_content == null) m_content = m_scrollRect.Content;
        if (m_scrollRect != null && m_viewport == null) m_viewport = m_scrollRect.Viewport.Get<ClipRect>();
        if (m_viewport != null && m_maskGraphic == null) m_maskGraphic = m_viewport.Get<Image>();
        if (m_viewport != null && m_pillMask == null) m_pillMask = m_viewport.Get<Mask>();
        if (m_content != null) m_layout = m_content.Get<VerticalLayout>();
    }

    void ApplyMode(bool slider)
    {
        (IsSliderMode, m_scrollingToTarget) = (slider, false);
        if (slider) LayOut();
        UpdateScrollView();
        foreach (var part in (ReadOnlySpan<Component?>)[m_viewport, m_maskGraphic, m_pillMask])
        {
            if (part != null) part.Enabled = slider;
        }

        SetActive(m_pill, slider);
        if (!slider && m_content != null) ScrollY = 0;
        UpdateEnds();
    }

    void UpdateScrollView()
    {
        if (m_scrollRect == null) return;
        m_scrollRect.Stop();
        m_scrollRect.Enabled = IsSliderMode && !IsCollectLocked;
    }

    static void SetActive(Component? part, bool active)
    {
        if (part != null && part.Owner.ActiveSelf != active) part.Owner.SetActive(active);
    }

    void LayOut()
    {
        float top = m_backgroundPadding.Y;
        float width = Owner.GetOrAdd<Rect>().Width;
        m_viewportHeight = MathF.Min(top + m_bottomPeek + PaddingTop + Pitch * m_maxPlainIcons - Spacing, m_maxViewportHeight);
        if (m_viewport != null) PlaceStrip(m_viewport.Rect, pivotY: 1, top, m_viewportHeight);
        PlaceStrip(m_pill, pivotY: 1, top, m_viewportHeight);
        PlaceStrip(m_fadeTop, pivotY: 1, top, m_fadeHeight);
        PlaceStrip(m_fadeBottom, pivotY: 0, top - m_viewportHeight, m_fadeHeight);
        PlaceArrow(m_arrowUp, -m_arrowInset, width, isUp: true);
        PlaceArrow(m_arrowDown, 2 * top - m_viewportHeight + m_arrowInset, width, isUp: false);
        if (m_content == null) return;
        m_content.AnchorMin = m_content.AnchorMax = m_content.Pivot = new Vector2(0.5f, 1);
        m_content.Width = width;
    }

    void PlaceStrip(Rect? strip, float pivotY, float y, float height)
    {
        if (strip == null) return;
        (strip.AnchorMin, strip.AnchorMax, strip.Pivot) = (Vector2.UnitY, Vector2.One, new Vector2(0.5f, pivotY));
        (strip.AnchoredPosition, strip.SizeDelta) = (new Vector2(0, y), new Vector2(2 * m_backgroundPadding.X, height));
    }

    /// <summary>An arrow is small, so it takes the touches of the pill's whole end.</summary>
    void PlaceArrow(Button? arrow, float y, float columnWidth, bool isUp)
    {
        if (arrow == null || !arrow.Owner.TryGet<Image>(out var image)) return;
        var rect = image.Rect;
        rect.AnchorMin = rect.AnchorMax = new Vector2(0.5f, 1);
        (rect.Pivot, rect.AnchoredPosition) = (new Vector2(0.5f), new Vector2(0, y));
        float side = (columnWidth - rect.Width) / 2 + m_backgroundPadding.X;
        float outer = m_arrowInset + m_backgroundPadding.Y - rect.Height / 2;
        image.TouchPadding = new Vector4(side, isUp ? outer : rect.Height, side, isUp ? rect.Height : outer);
    }

    void UpdateEnds()
    {
        bool scrolls = IsSliderMode && m_content != null && Overflow > 1;
        bool hasMoreAbove = scrolls && ScrollY > 1, hasMoreBelow = scrolls && ScrollY < Overflow - 1;
        SetActive(m_arrowUp, hasMoreAbove);
        SetActive(m_fadeTop, hasMoreAbove);
        SetActive(m_arrowDown, hasMoreBelow);
        SetActive(m_fadeBottom, hasMoreBelow);
    }

    public void OnBeginDrag(PointerEvent e) => m_scrollingToTarget = false;

    public void ScrollBySlots(int slots)
    {
        if (IsSliderMode && m_content != null && !IsCollectLocked && Overflow > 0) ScrollTo(PendingY + Pitch * slots);
    }

    public async Promise ScrollIntoViewAsync(Rect? icon)
    {
        if (!IsSliderMode || icon == null || ButtonRootOf(icon.Owner) == null) return;
        Layouts.RebuildNow(m_content!);
        if (Overflow <= 0) return;
        var (top, bottom) = DepthsOf(icon);
        float shownHeight = m_viewportHeight - PaddingTop - m_bottomPeek - m_backgroundPadding.Y;
        ScrollTo(top - PaddingTop < PendingY ? top - PaddingTop : MathF.Max(PendingY, bottom - PaddingTop - shownHeight));
        while (!IsDestroyed && IsActiveAndEnabled && IsSliderMode && m_scrollingToTarget) await Promise.NextFrame();
    }

    public bool IsFullyShown(SceneObject? icon)
    {
        var button = Rect.Of(ButtonRootOf(icon));
        if (!IsSliderMode || button == null) return true;
        Layouts.RebuildNow(m_content!);
        var (top, bottom) = DepthsOf(button);
        return top >= ScrollY + PaddingTop - 1 && bottom <= ScrollY + m_viewportHeight - PaddingBottom + 1;
    }

    void ScrollTo(float y)
    {
        m_scrollTarget = Math.Clamp(y, 0, Overflow);
        m_scrollSpeed = MathF.Max(MathF.Abs(m_scrollTarget - ScrollY), Pitch) / m_arrowScrollDuration;
        m_scrollingToTarget = !Mathx.Approximately(m_scrollTarget, ScrollY);
        if (m_scrollRect != null) m_scrollRect.Stop();
    }

    void StepScroll()
    {
        if (!m_scrollingToTarget) return;
        ScrollY = Mathx.MoveTowards(ScrollY, m_scrollTarget, m_scrollSpeed * Time.UnscaledDelta);
        m_scrollingToTarget = !Mathx.Approximately(ScrollY, m_scrollTarget);
    }

    /// <summary>Measured down from the top of the content.</summary>
    (float Top, float Bottom) DepthsOf(Rect icon)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        icon.GetWorldCorners(corners);
        float contentTop = m_content!.Area.Max.Y;
        return (contentTop - m_content.Owner.ToLocal(corners[1]).Y, contentTop - m_content.Owner.ToLocal(corners[0]).Y);
    }

    /// <summary>The child of the content that holds this object; null if it isn't in this column.</summary>
    SceneObject? ButtonRootOf(SceneObject? part)
    {
        if (m_content == null) return null;
        while (part != null && part.Parent != m_content.Owner) part = part.Parent;
        return part;
    }

    public static bool IsCollectTargetShown(SceneObject? button)
    {
        var column = ColumnOf(button);
        return column == null || column.IsFullyShown(button);
    }

    /// <summary>Moves the flying icon and the target button's labels out of the pill.</summary>
    /// <returns>The target's column, if it stands in one.</returns>
    public static MenuIconSlider? LiftCollectBurst(SceneObject? icon, SceneObject? target)
    {
        var column = ColumnOf(target);
        if (column == null || icon == null) return null;
        column.WarnIfCollectFxMissing();
        column.AdoptIcon(icon);
        column.AdoptLabels(column.ButtonRootOf(target));
        return column;
    }

    /// <summary>The column stands still while a reward flies to one of its buttons.</summary>
    public void AcquireCollectLock()
    {
        if (++m_collectLocks > 1) return;
        m_scrollingToTarget = false;
        UpdateScrollView();
    }

    public void ReleaseCollectLock()
    {
        if (m_collectLocks > 0 && --m_collectLocks == 0) UpdateScrollView();
    }

    void WarnIfCollectFxMissing()
    {
        if (m_warnedCollectFxMissing || (m_collectIcons != null && m_collectLabels != null)) return;
        m_warnedCollectFxMissing = true;
        Log.Warning($"[MenuIconSlider] '{Owner.Name}' has no CollectFx Icons/Labels assigned; collect bursts stay inside the " +
            "buttons and are clipped by the pill in slider mode.", this);
    }

    void AdoptIcon(SceneObject icon)
    {
        if (m_collectIcons == null || icon.Parent == m_collectIcons.Owner) return;
        bool wasFirst = icon.SiblingIndex == 0;
        icon.SetParent(m_collectIcons.Owner, keepWorldPlace: false);
        if (wasFirst) icon.SiblingIndex = 0;
    }

    void AdoptLabels(SceneObject? button)
    {
        if (button == null || m_collectLabels == null) return;
        foreach (var label in button.GetAllBelow<CollectFxLabel>(includeInactive: true))
        {
            label.Owner.SetParent(m_collectLabels.Owner);
            m_adoptedLabels.Add((label, button));
        }
    }

    void DropOrphanedLabels()
    {
        for (int i = m_adoptedLabels.Count - 1; i >= 0; i--)
        {
            var (label, button) = m_adoptedLabels[i];
            if (label != null && button != null) continue;
            if (label != null) label.Owner.Destroy();
            m_adoptedLabels.RemoveAt(i);
        }
    }
}

/// <summary>Marks a label of a menu button's collect effect, which its column lifts out of the clipping pill.</summary>
public sealed class CollectFxLabel : Component;
