using Core.LiveOps;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Layout;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>
/// A column of event or offer buttons on the home page. When they don't fit, it becomes a scrolling list on a rounded background,
/// the "pill".
/// </summary>
public sealed partial class MenuIconSlider : Component
{
    static readonly List<MenuIconSlider> s_instances = [];
    static readonly int?[] s_debugLimits = new int?[2];

    [Authored] Side m_side = Side.Left;
    [Authored] ScrollView? m_scrollRect;

    /// <summary>One child for each button, under a vertical layout.</summary>
    [Authored] Rect? m_content;

    [Authored] int m_maxPlainIcons = 6;

    LiveOpsButtonHierarchy m_hierarchy = null!;

    static MenuIconSlider() => FreshStart.Add(static () =>
    {
        s_instances.Clear();
        Array.Clear(s_debugLimits);
    });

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
            m_hierarchy.Tick();
            bool overflows = CountVisibleIcons() > m_maxPlainIcons;
            if (overflows != IsSliderMode) ApplyMode(overflows);
            if (IsSliderMode) StepScroll();
        }

        if (IsSliderMode) UpdateEnds();
    }

    public override void OnDisable() => s_instances.Remove(this);

    public int CountVisibleIcons()
    {
        if (m_content == null) return 0;
        int count = 0;
        foreach (var child in m_content.Owner.Children)
        {
            if (child.IsActive && !(child.TryGet<LayoutElement>(out var element) && element.IgnoreLayout)) count++;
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
}
