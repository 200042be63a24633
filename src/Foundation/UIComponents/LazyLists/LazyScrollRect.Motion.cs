/*
 * Scrolls by a tween that writes Position, while the views follow in the late update. A single
 * tween handle is shared, so a new animation, a drag or Clear ends the running one. Moves to the
 * end measure all rows first, because MaxPosition covers only measured ones.
 */
using System.Numerics;
using Engine.UI.Events;
using Foundation.Tweening;

namespace Foundation.UIComponents;

/// <summary>Animated scrolling, which a touch cancels.</summary>
public partial class LazyScrollRect
{
    TweenHandle m_tween;

    /// <summary>The target must lie within the measured rows; see <see cref="PrecalculateTotalHeights"/>.</summary>
    public async Promise AnimateToPosition(double targetPosition, float duration, JTEase ease)
    {
        m_tween.Kill();
        // With 900 measured and a viewport of 400, a target of 2000 becomes 500.
        var (from, to) = ((float)m_position, (float)Math.Clamp(targetPosition, 0, MaxPosition));
        m_tween = TweenUtility.AnimateValue(new Vector4(from), new Vector4(to), duration, ease, new ContextParams(this),
            static (in c, in _, _, current) => ((LazyScrollRect)c.Context1!).Position = current.X);
        await m_tween;
    }

    public Promise AnimateToStart(float duration, JTEase ease) => AnimateToPosition(0, duration, ease);

    public Promise AnimateToEnd(float duration, JTEase ease)
    {
        PrecalculateTotalHeights();
        return AnimateToPosition(MaxPosition, duration, ease);
    }

    public void AnimateToEndInstant()
    {
        PrecalculateTotalHeights();
        Position = MaxPosition;
        // Views for the last rows come now instead of late in the frame.
        UpdateVisibility();
    }

    public override void OnDragPrepare(PointerEvent e)
    {
        m_tween.Kill();
        base.OnDragPrepare(e);
    }
}
