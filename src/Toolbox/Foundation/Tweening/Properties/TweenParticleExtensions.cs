using Engine.Drawing;
using Engine.Maths;
using static Foundation.Tweening.PropertyTween;

namespace Foundation.Tweening;

public static class TweenParticleExtensions
{
    /// <summary>Changes the tint of all particles, those that already fly included.</summary>
    public static TweenHandle JTColor(this ParticleSystem target, Color color, float duration, JTEase ease) =>
        Start(target, target.Tint.ToVector4(), color.ToVector4(), duration, ease,
            static (in c, in _, _, current) => c.Target<ParticleSystem>().Tint = Color.FromVector4(current));
}
