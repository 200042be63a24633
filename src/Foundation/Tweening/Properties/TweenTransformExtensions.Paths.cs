/*
 * Moves scene objects along paths. The simple curves are not sampled: the tween runs from 0 to 1,
 * the curve travels in the context's raw data, and the setter evaluates it at the eased progress
 * in x. JTLocalPath instead leaves evaluation to TweenPathUtility, so its setter receives finished
 * places.
 */
using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using static Foundation.Tweening.PropertyTween;

namespace Foundation.Tweening;

public static partial class TweenTransformExtensions
{
    /// <summary>The path is disposed of with the tween.</summary>
    public static TweenHandle JTLocalPath(this SceneObject target, TweenPathData path, float duration, JTEase ease) =>
        TweenPathUtility.JTPath(path, duration, ease, new ContextParams(Living(target)),
                static (in c, in _, _, current) => c.Transform().LocalPosition = current.AsVector3())
            .BindLifetime(target);

    /// <summary>
    /// Progress is the curve's parameter, not a share of its length, so speed varies: with x at 0,
    /// 0 and 4, half the progress gives x = 1.
    /// </summary>
    public static TweenHandle JTPathSimple(this SceneObject target, SimpleTweenPathData path, float duration, JTEase ease) =>
        StartPath(target, path, duration, ease,
            static (in c, in _, _, current) => c.Transform().Position = c.GetRawData<SimpleTweenPathData>().Evaluate(current.X));

    public static TweenHandle JTLocalPathSimple(this SceneObject target, SimpleTweenPathData path, float duration, JTEase ease) =>
        StartPath(target, path, duration, ease,
            static (in c, in _, _, current) => c.Transform().LocalPosition =
                c.GetRawData<SimpleTweenPathData>().Evaluate(current.X));

    /// <summary>The object's y axis turns towards where it goes.</summary>
    /// <param name="rotationSpeed">Degrees in one frame at most.</param>
    /// <param name="rotationOffset">Degrees between that direction and the y axis.</param>
    public static TweenHandle JTPathSimpleWithRotation(
        this SceneObject target, SimpleTweenPathData path, float duration, JTEase ease,
        float rotationSpeed, float rotationOffset = 0)
    {
        var context = new ContextParams(Living(target));
        // The setter must read back exactly this tuple type.
        context.SetRawData((path, rotationSpeed, rotationOffset));
        return Start(target, context, Vector4.Zero, Vector4.One, duration, ease, static (in c, in _, previous, current) =>
        {
            var (path, speed, offset) = c.GetRawData<(SimpleTweenPathData, float, float)>();
            var position = path.Evaluate(current.X);
            // The way since the previous step gives the direction, so both progress values are
            // evaluated.
            var step = position - path.Evaluate(previous.X);
            // Angle from the y axis, ignoring z: a step of (1, 0) gives -90. Steps too short to
            // have a clear direction count as 0.
            float direction = step.AsVector2().Length() > 1e-5f ? MathF.Atan2(-step.X, step.Y) * Angles.ToDegrees : 0;
            c.Transform().Rotation = TurnTowards(c.Transform().Rotation, Angles.FromEuler(0, 0, direction + offset), speed);
            c.Transform().Position = position;
        });
    }

    static TweenHandle StartPath(SceneObject target, SimpleTweenPathData path, float duration, JTEase ease, TweenSetter setter)
    {
        var context = new ContextParams(Living(target));
        context.SetRawData(path);
        return Start(target, context, Vector4.Zero, Vector4.One, duration, ease, setter);
    }

    /// <summary>
    /// Turns by maxDegrees at most, and lands exactly on the goal once it is within reach.
    /// </summary>
    static Quaternion TurnTowards(Quaternion from, Quaternion to, float maxDegrees)
    {
        // The absolute value is taken because q and -q are the same rotation, and the minimum
        // keeps rounding from pushing Acos out of range. For 90 degrees apart the dot is about
        // 0.707, Acos gives 45, doubled 90.
        float angle = 2 * MathF.Acos(MathF.Min(MathF.Abs(Quaternion.Dot(from, to)), 1)) * Angles.ToDegrees;
        // With 90 degrees to go and 10 allowed, this covers a ninth of the way.
        return angle <= maxDegrees ? to : Quaternion.Slerp(from, to, maxDegrees / angle);
    }
}
