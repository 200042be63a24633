using System.Numerics;
using Engine.Maths;
using Engine.UI;
using Engine.UI.Events;

namespace Core.UI;

/// <summary>Dims the menu except for one canvas, which stays bright and touchable, and points a bobbing arrow at it.</summary>
public sealed class TutorialTintCanvas : Component
{
    const float TargetMovedThresholdSqr = 0.0001f;

    [Authored] float m_fadeInDuration = 0.25f;
    [Authored] float m_fadeOutDuration = 0.2f;
    [Authored] JTEase m_fadeEase = JTEase.OutQuad;
    [Authored] float m_shownAlpha = 1;

    /// <summary>Turned towards the target; the arrow's art points up.</summary>
    [Authored] Rect? m_arrowParent;

    /// <summary>The side of the target on which the arrow stands.</summary>
    [Authored] Vector2 m_arrowOffsetDirection = -Vector2.UnitY;

    [Authored] float m_arrowDistance = 220;
    [Authored] float m_arrowTravel = 40;
    [Authored] float m_arrowTravelDuration = 0.5f;
    [Authored] JTEase m_arrowEase = JTEase.InOutQuad;
    [Authored] int m_highlightSortingOffset = 1;

    CanvasGroup m_canvasGroup = null!;
    Canvas? m_canvas;
    TweenHandle m_fadeHandle;
    TweenHandle m_arrowHandle;
    SceneObject? m_arrowTarget;
    Vector3 m_arrowTargetPosition;
    Highlight m_highlight;

    /// <summary>Number of the latest show; a hide that was superseded by a show leaves the overlay up.</summary>
    int m_showVersion;

    /// <summary>Shown or fading in.</summary>
    public bool IsShowing { get; private set; }

    public override void OnCreate() => (m_canvasGroup, m_canvas) = (Owner.GetOrAdd<CanvasGroup>(), Get<Canvas>());

    public override void OnLateUpdate()
    {
        if (!IsShowing || m_arrowTarget == null || m_arrowParent == null) return;
        if (Vector3.DistanceSquared(m_arrowTarget.Position, m_arrowTargetPosition) > TargetMovedThresholdSqr)
            PointArrowAt(m_arrowTarget);
    }

    public override void OnDisable()
    {
        (IsShowing, m_arrowTarget) = (false, null);
        m_arrowHandle.Kill();
        ReleaseHighlight();
        m_fadeHandle.Kill();
    }

    public void Show(Canvas? highlight, Vector2 arrowDirection) => ShowAsync(highlight, arrowDirection).Forget();

    public void Hide() => HideAsync().Forget();

    /// <param name="highlight">What stays bright; without it there is no arrow either.</param>
    /// <param name="arrowDirection">The side of the target on which the arrow stands.</param>
    public async Promise ShowAsync(Canvas? highlight, Vector2 arrowDirection)
    {
        (m_arrowOffsetDirection, IsShowing) = (arrowDirection, true);
        m_showVersion++;
        m_fadeHandle.Kill();
        Owner.SetActive(true);
        ApplyHighlight(highlight);
        if (m_arrowParent != null) m_arrowParent.Owner.SetActive(highlight != null);
        PointArrowAt(highlight != null ? highlight.Owner : null);
        (m_canvasGroup.Alpha, m_canvasGroup.BlocksTouches) = (0, true);
        await (m_fadeHandle = m_canvasGroup.JTAlpha(m_shownAlpha, m_fadeInDuration, m_fadeEase));
    }

    public async Promise HideAsync()
    {
        if (!IsShowing) return;
        int version = m_showVersion;
        IsShowing = false;
        m_arrowHandle.Kill();
        m_fadeHandle.Kill();
        m_canvasGroup.BlocksTouches = false;
        await (m_fadeHandle = m_canvasGroup.JTAlpha(0, m_fadeOutDuration, m_fadeEase));
        if (version != m_showVersion) return;
        ReleaseHighlight();
        if (!IsDestroyed) Owner.SetActive(false);
    }

    public void PointArrowAt(SceneObject? target)
    {
        m_arrowHandle.Kill();
        m_arrowTarget = target;
        if (m_arrowParent == null || target == null) return;
        m_arrowTargetPosition = target.Position;
        var overlay = Rect.Of(Owner);
        if (overlay == null || !overlay.TryFromScreen(CanvasSpace.ToScreen(target, target.Position), out var point)) return;

        var side = m_arrowOffsetDirection.Length() > 1e-5f ? Vector2.Normalize(m_arrowOffsetDirection) : -Vector2.UnitY;
        m_arrowParent.AnchorMin = m_arrowParent.AnchorMax = new Vector2(0.5f);
        m_arrowParent.AnchoredPosition = point - overlay.Area.Center + side * m_arrowDistance;
        m_arrowParent.Owner.LocalEulerAngles = new Vector3(0, 0, MathF.Atan2(side.X, -side.Y) * Angles.ToDegrees);
        if (m_arrowTravel == 0) return;
        m_arrowHandle = m_arrowParent.Owner.JTLocalMoveBy(new Vector3(-side * m_arrowTravel, 0), m_arrowTravelDuration, m_arrowEase)
            .SetLoops(TweenLoopType.Yoyo, -1).BindLifetime(this);
    }

    void ApplyHighlight(Canvas? target)
    {
        ReleaseHighlight();
        if (target == null) return;
        var addedGate = target.Get<TouchGate>() == null ? target.Owner.Add<TouchGate>() : null;
        m_highlight = new Highlight(target, target.OverrideSorting, target.Order, addedGate);
        target.OverrideSorting = true;
        target.Order = (m_canvas != null ? m_canvas.Order : 0) + m_highlightSortingOffset;
    }

    void ReleaseHighlight()
    {
        var (target, hadOverrideSorting, previousOrder, addedGate) = m_highlight;
        m_highlight = default;
        if (addedGate != null) addedGate.Destroy();
        if (target != null) (target.OverrideSorting, target.Order) = (hadOverrideSorting, previousOrder);
    }

    /// <summary>The highlighted canvas, and the settings to restore afterwards.</summary>
    readonly record struct Highlight(Canvas? Canvas, bool HadOverrideSorting, int PreviousOrder, TouchGate? AddedGate);
}
