/*
 * Each method reads the target's present value once, at the call, and passes it to Start as the
 * start value; a static setter then writes every interpolated value back. Colours fill all four
 * components of the vector, while single numbers travel in w with the rest 0.
 */
using System.Numerics;
using Engine.Maths;
using Engine.UI;
using static Foundation.Tweening.PropertyTween;

namespace Foundation.Tweening;

/// <summary>Colours and fades pictures, texts and whole groups of the interface.</summary>
public static class TweenGraphicExtensions
{
    /// <summary>
    /// Writes alpha too, so it competes with a JTAlpha that runs on the same graphic.
    /// </summary>
    public static TweenHandle JTColor(this Graphic target, Color color, float duration, JTEase ease) =>
        Start(target, target.Color.ToVector4(), color.ToVector4(), duration, ease,
            static (in c, in _, _, current) => c.Target<Graphic>().Color = Color.FromVector4(current));

    /// <summary>Changes only the alpha, not the rest of the colour.</summary>
    public static TweenHandle JTAlpha(this Graphic target, float alpha, float duration, JTEase ease) =>
        Start(target, target.Color.ToVector4(), target.Color.WithAlpha(alpha).ToVector4(), duration, ease,
            static (in c, in _, _, current) => c.Target<Graphic>().SetAlpha(current.W));

    /// <summary>
    /// From alpha 1 to 0, an eased progress of 0.25 gives w = 0.75.
    /// </summary>
    public static TweenHandle JTAlpha(this CanvasGroup target, float alpha, float duration, JTEase ease) =>
        Start(target, new Vector4(0, 0, 0, target.Alpha), new Vector4(0, 0, 0, alpha), duration, ease,
            static (in c, in _, _, current) => c.Target<CanvasGroup>().Alpha = current.W);

    public static TweenHandle JTFillAmount(this Image target, float amount, float duration, JTEase ease) =>
        Start(target, new Vector4(0, 0, 0, target.FillAmount), new Vector4(0, 0, 0, amount), duration, ease,
            static (in c, in _, _, current) => c.Target<Image>().FillAmount = current.W);
}
