/*
 * Tweens a sprite's colour or only its alpha, from the colour at the call. Both run on a whole
 * colour as a Vector4, but the alpha tween writes back only W, so red, green and blue may change
 * meanwhile.
 */
using Engine.Drawing;
using Engine.Maths;
using static Foundation.Tweening.PropertyTween;

namespace Foundation.Tweening;

public static class TweenSpriteExtensions
{
    /// <summary>
    /// Writes all four channels on each update, alpha included.
    /// </summary>
    public static TweenHandle JTColor(this SpriteRenderer target, Color color, float duration, JTEase ease) =>
        Start(target, target.Color.ToVector4(), color.ToVector4(), duration, ease,
            static (in c, in _, _, current) => c.Target<SpriteRenderer>().Color = Color.FromVector4(current));

    /// <summary>Changes only the alpha, not the rest of the colour.</summary>
    public static TweenHandle JTAlpha(this SpriteRenderer target, float alpha, float duration, JTEase ease) =>
        Start(target, target.Color.ToVector4(), target.Color.WithAlpha(alpha).ToVector4(), duration, ease,
            static (in c, in _, _, current) => c.Target<SpriteRenderer>().SetAlpha(current.W));
}
