/*
 * Fades a popup's dim and hides its content while one pointer is held on it, then brings both
 * back. The pointer handlers only set the target alpha and switch the content; OnUpdate moves the
 * dim towards that target and ApplyDim draws it, through a hole in the material or through the
 * dim's own group. Content goes at the press but returns only when the dim is full again.
 * Disabling the component ends a hold at once, whatever stage it has reached.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Engine.UI;
using Engine.UI.Events;

namespace Core.Gameplay.UI;

/// <summary>
/// Goes on the dimmed backdrop of a popup: while the player holds it, the popup hides and the level shows through.
/// </summary>
public sealed class AddMovesPopupHoldToPeek : Component, IPointerDown, IPointerUp
{
    const int NoPointer = int.MinValue;

    static readonly ShaderProperty s_reveal = new("_Reveal"), s_holePos = new("_HolePos"), s_extents = new("_Extents");

    /// <summary>The content's groups, and the dim's own, which fades if its material can't open a hole.</summary>
    [Authored] List<CanvasGroup> m_hide = [];

    [Authored] float m_fadeOutDuration = 0.15f;
    [Authored] float m_fadeInDuration = 0.2f;

    Graphic? m_dimGraphic;
    Material? m_holeSource, m_holeMaterial;
    int m_pointerId = NoPointer;

    /// <summary>1 is fully dimmed.</summary>
    float m_dimAlpha = 1, m_dimTargetAlpha = 1;

    public override void OnCreate()
    {
        m_dimGraphic = Get<Graphic>();
        // The source stays untouched and supplies the values for each redraw; only the copy is
        // given a hole.
        m_holeSource = m_dimGraphic != null ? m_dimGraphic.Material : null;
        if (m_holeSource != null && m_holeSource.Values.Has(s_reveal))
            m_dimGraphic!.Material = m_holeMaterial = new(m_holeSource);
    }

    public override void OnUpdate()
    {
        // Exact equality works because MoveTowards stops on the target instead of passing it.
        if (m_dimAlpha == m_dimTargetAlpha)
        {
            // An open hole follows the window's size.
            if (m_dimAlpha < 1) ApplyDim();
            return;
        }

        float duration = m_dimTargetAlpha < m_dimAlpha ? m_fadeOutDuration : m_fadeInDuration;
        // Alpha covers the full range in the duration, so a release at 0.5 takes 0.1 of the 0.2
        // seconds back. Unscaled time keeps the fade going while the game is paused.
        m_dimAlpha = Mathx.MoveTowards(m_dimAlpha, m_dimTargetAlpha, duration > 0 ? Time.UnscaledDelta / duration : 1);
        ApplyDim();
        if (m_dimAlpha == m_dimTargetAlpha) OnDimFadeFinished();
    }

    public override void OnDisable()
    {
        (m_pointerId, m_dimAlpha, m_dimTargetAlpha) = (NoPointer, 1, 1);
        ApplyDim();
        ShowContent(true);
    }

    public override void OnDestroy()
    {
        if (m_holeMaterial != null) m_holeMaterial.Destroy();
    }

    public void OnPointerDown(PointerEvent e)
    {
        // A second finger is ignored until the first lifts.
        if (m_pointerId != NoPointer) return;
        (m_pointerId, m_dimTargetAlpha) = (e.Id, 0);
        ShowContent(false);
    }

    public void OnPointerUp(PointerEvent e)
    {
        if (m_pointerId != e.Id) return;
        (m_pointerId, m_dimTargetAlpha) = (NoPointer, 1);
        // If the release comes before any fade step, alpha already equals its target and OnUpdate
        // would never report an end, so the content must return here.
        if (m_dimAlpha == 1) ShowContent(true);
    }

    [Callable]
    public void OnDimFadeFinished()
    {
        if (m_dimTargetAlpha >= 1) ShowContent(true);
    }

    void ApplyDim()
    {
        if (m_holeMaterial != null)
        {
            OpenHole(m_holeMaterial.Values);
            return;
        }

        foreach (var group in m_hide)
        {
            if (group.Owner == Owner) group.Alpha = m_dimAlpha;
        }
    }

    void OpenHole(ShaderValues values)
    {
        values.CopyFrom(m_holeSource!.Values);
        values.Set(s_reveal, Mathx.SmoothStep(1 - m_dimAlpha));
        if (m_dimGraphic == null || m_dimGraphic.Canvas == null) return;

        // The shader works in world coordinates.
        var screen = m_dimGraphic.Canvas.Rect;
        values.Set(s_holePos, new Vector4(screen.WorldCenter.AsVector2(), 0, 0));
        // Half the canvas size in world units: 1080 by 1920 at scale 0.01 gives 5.4 by 9.6.
        values.Set(s_extents, new Vector4(screen.Area.Size / 2 * screen.Owner.LossyScale.AsVector2(), 0, 0));
    }

    void ShowContent(bool show)
    {
        foreach (var group in m_hide)
        {
            // The dim's own group is left to ApplyDim.
            if (group != null && group.Owner != Owner) (group.Alpha, group.BlocksTouches) = (show ? 1 : 0, show);
        }
    }
}
