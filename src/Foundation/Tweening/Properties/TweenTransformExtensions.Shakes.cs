using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using static Foundation.Tweening.PropertyTween;

namespace Foundation.Tweening;

/// <summary>Shakes are additive, and leave the object where it would be without them.</summary>
public static partial class TweenTransformExtensions
{
    /// <summary>Shakes the object about where it is. See <see cref="TweenShakeUtility.JTShake"/>.</summary>
    public static TweenHandle JTShakeLocalPosition(
        this SceneObject target, Vector3 strength, float period, float duration, JTEase frequencyEase, JTEase strengthEase,
        float randomization = 0.5f) =>
        TweenShakeUtility.JTShakeAround(Vector4.Zero, Pack(strength), period, duration, frequencyEase, strengthEase,
                JTInterpolation.Lerp, new ContextParams(Living(target)),
                static (in c, in _, previous, current) => c.Transform().LocalPosition += (current - previous).AsVector3(),
                randomization)
            .BindLifetime(target);

    /// <inheritdoc cref="JTShakeLocalPosition"/>
    /// <param name="strength">Degrees about each axis.</param>
    public static TweenHandle JTShakeLocalRotation(
        this SceneObject target, Vector3 strength, float period, float duration, JTEase frequencyEase, JTEase strengthEase,
        float randomization = 0.5f) =>
        TweenShakeUtility.JTShake(Pack(Angles.FromEuler(-strength)), Pack(Angles.FromEuler(strength)), period, duration,
                frequencyEase, strengthEase, JTInterpolation.Slerp, new ContextParams(Living(target)),
                static (in c, in _, previous, current) => c.Transform().LocalRotation =
                    Quaternion.Normalize(
                        c.Transform().LocalRotation * Quaternion.Conjugate(previous.AsQuaternion()) * current.AsQuaternion()),
                randomization)
            .BindLifetime(target);

    /// <summary>Swings the width, and the height against it, so that the area stays. The object ends as it began.</summary>
    /// <param name="strength">The largest change, as a share of the width; below 1.</param>
    /// <param name="frequency">Radians of the swing in the whole time.</param>
    public static TweenHandle JTSquashAndStretch(this SceneObject target, float strength, float frequency, float duration)
    {
        float width = Living(target).LocalScale.X * strength;
        return Start(target, new Vector4(width, frequency, 0, 0), new Vector4(width, frequency, 0, 1), duration, JTEase.Linear,
            static (in c, in _, previous, current) =>
            {
                var scale = c.Transform().LocalScale;
                float x = scale.X - Squash(previous) + Squash(current);
                c.Transform().LocalScale = new Vector3(x, scale.X * scale.Y / x, scale.Z);
            });
    }

    /// <summary>The same swing for whatever else: the callback gets the factors for width and height.</summary>
    public static TweenHandle JTSquashAndStretch<T>(
        float strength, float frequency, float duration, T context, Action<T, Vector2> onUpdate) where T : unmanaged
    {
        var bag = new ContextParams(onUpdate);
        bag.SetRawData(context);
        return TweenUtility.AnimateValue(
            new Vector4(strength, frequency, 0, 0), new Vector4(strength, frequency, 0, 1), duration, JTEase.Linear, bag,
            static (in c, in _, _, current) =>
            {
                float x = 1 + Squash(current);
                ((Action<T, Vector2>)c.Context1!)(c.GetRawData<T>(), new Vector2(x, 1 / x));
            });
    }

    /// <summary>The strength in x and frequency in y, at the time in w: it swells in the first quarter, then dies away.</summary>
    static float Squash(Vector4 swing)
    {
        float envelope = swing.W < 0.25f ? Mathx.SmoothStep(swing.W * 4) : 1 - Mathx.SmoothStep((swing.W - 0.25f) / 0.75f);
        return envelope * swing.X * MathF.Sin(swing.W * swing.Y);
    }
}
