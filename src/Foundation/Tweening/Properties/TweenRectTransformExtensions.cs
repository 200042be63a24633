/*
 * Moves and resizes interface rectangles by passing two-component values through Start as vectors,
 * of which the setters read back only x and y. Start values are taken once, at the call.
 * JTAnchoredPosY reads the position again at every step and replaces y alone, so something else
 * may change x meanwhile.
 */
using System.Numerics;
using Engine.UI;
using static Foundation.Tweening.PropertyTween;

namespace Foundation.Tweening;

public static class TweenRectTransformExtensions
{
    /// <summary>
    /// Overwrites both axes at every step, so it undoes a JTAnchoredPosY on the same rectangle.
    /// </summary>
    public static TweenHandle JTAnchoredPos(this Rect target, Vector2 position, float duration, JTEase ease) =>
        Start(target, target.AnchoredPosition.AsVector4(), position.AsVector4(), duration, ease,
            static (in c, in _, _, current) => c.Target<Rect>().AnchoredPosition = current.AsVector2());

    /// <summary>Changes only y.</summary>
    public static TweenHandle JTAnchoredPosY(this Rect target, float y, float duration, JTEase ease) =>
        Start(target, target.AnchoredPosition.AsVector4(), (target.AnchoredPosition with { Y = y }).AsVector4(), duration, ease,
            static (in c, in _, _, current) =>
                c.Target<Rect>().AnchoredPosition = c.Target<Rect>().AnchoredPosition with { Y = current.Y });

    public static TweenHandle JTSizeDelta(this Rect target, Vector2 size, float duration, JTEase ease) =>
        Start(target, target.SizeDelta.AsVector4(), size.AsVector4(), duration, ease,
            static (in c, in _, _, current) => c.Target<Rect>().SizeDelta = current.AsVector2());
}
