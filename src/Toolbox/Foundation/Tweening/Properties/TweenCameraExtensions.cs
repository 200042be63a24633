/*
 * Tweens a camera's orthographic size from its value at the call. The number travels in X of a
 * Vector4, and the callback writes it back.
 */
using System.Numerics;
using Engine.Drawing;
using static Foundation.Tweening.PropertyTween;

namespace Foundation.Tweening;

public static class TweenCameraExtensions
{
    public static TweenHandle JTOrthoSize(this Camera target, float size, float duration, JTEase ease) =>
        Start(target, new Vector4(target.OrthographicSize, 0, 0, 0), new Vector4(size, 0, 0, 0), duration, ease,
            static (in c, in _, _, current) => c.Target<Camera>().OrthographicSize = current.X);
}
