using System.Numerics;
using Engine.Objects;
using static Foundation.Tweening.PropertyTween;

namespace Foundation.Tweening;

/// <summary>
/// Moves, turns and scales objects. Operations that end in By add to the property, so that others may change it meanwhile.
/// </summary>
public static partial class TweenTransformExtensions
{
    public static TweenHandle JTMove(this SceneObject target, Vector3 position, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.Position), Pack(position), duration, ease,
            static (in c, in _, _, current) => c.Transform().Position = current.AsVector3());

    public static TweenHandle JTMoveX(this SceneObject target, float x, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.Position), Pack(target.Position with { X = x }), duration, ease,
            static (in c, in _, _, current) => c.Transform().SetPositionX(current.X));

    public static TweenHandle JTMoveY(this SceneObject target, float y, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.Position), Pack(target.Position with { Y = y }), duration, ease,
            static (in c, in _, _, current) => c.Transform().SetPositionY(current.Y));

    public static TweenHandle JTMoveBy(this SceneObject target, Vector3 by, float duration, JTEase ease) =>
        Start(Living(target), Vector4.Zero, Pack(by), duration, ease,
            static (in c, in _, previous, current) => c.Transform().Position += (current - previous).AsVector3());

    /// <summary>Meets another object, wherever that moves meanwhile. It never goes past it, whatever the ease.</summary>
    public static TweenHandle JTMoveDynamic(this SceneObject target, SceneObject followed, float duration, JTEase ease) =>
        Start(Living(target), new ContextParams(target, followed), Pack(target.Position), Pack(target.Position, 1),
            duration, ease,
            static (in c, in _, _, current) => c.Transform().Position =
                Vector3.Lerp(current.AsVector3(), ((SceneObject)c.Context2!).Position, Math.Clamp(current.W, 0, 1)));

    public static TweenHandle JTLocalMove(this SceneObject target, Vector3 position, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.LocalPosition), Pack(position), duration, ease,
            static (in c, in _, _, current) => c.Transform().LocalPosition = current.AsVector3());

    public static TweenHandle JTLocalMoveX(this SceneObject target, float x, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.LocalPosition), Pack(target.LocalPosition with { X = x }), duration, ease,
            static (in c, in _, _, current) => c.Transform().SetLocalPositionX(current.X));

    public static TweenHandle JTLocalMoveBy(this SceneObject target, Vector3 by, float duration, JTEase ease) =>
        Start(Living(target), Vector4.Zero, Pack(by), duration, ease,
            static (in c, in _, previous, current) => c.Transform().LocalPosition += (current - previous).AsVector3());

    public static TweenHandle JTScale(
        this SceneObject target, Vector3 scale, float duration, JTEase ease,
        JTInterpolation interpolation = JTInterpolation.Lerp) =>
        Start(Living(target), Pack(target.LocalScale, 1), Pack(scale, 1), duration, ease,
            static (in c, in _, _, current) => c.Transform().LocalScale = current.AsVector3(), interpolation);

    public static TweenHandle JTScaleBy(this SceneObject target, Vector3 by, float duration, JTEase ease) =>
        Start(Living(target), Vector4.One, Pack(by, 1), duration, ease,
            static (in c, in _, previous, current) => c.Transform().MultiplyScale((current / previous).AsVector3()));

    static Vector4 Pack(Vector3 value, float w = 0) => new(value, w);

    static Vector4 Pack(Quaternion value) => value.AsVector4();

    static SceneObject Transform(this in ContextParams context) => context.Target<SceneObject>();

    static SceneObject Living(SceneObject target)
    {
        target.ThrowIfNull();
        return target;
    }
}
