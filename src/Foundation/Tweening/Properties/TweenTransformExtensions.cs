/*
 * Starts tweens that change a scene object's position, rotation or scale, with the animated
 * numbers carried in a Vector4. A public method checks the target, packs the start and end values
 * and hands them, with a static setter, to Start or to the path and shake helpers. As the tween
 * runs, the setter gets the context and the previous and current values, fetches the object
 * through Transform and writes the property. Setters that add or multiply apply just the change
 * between the two values; the others overwrite. Path data and settings go into the context before
 * it is handed on.
 */
using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using static Foundation.Tweening.PropertyTween;

namespace Foundation.Tweening;

/// <summary>
/// Moves, turns and scales objects. Operations that end in By add to the property, so that others may change it meanwhile.
/// </summary>
public static class TweenTransformExtensions
{
    /// <summary>
    /// Both ends are fixed at the call and an update overwrites the whole position, so what others
    /// write to it meanwhile is lost. Living stands first because arguments are evaluated from left
    /// to right: a null target is caught before its position is read.
    /// </summary>
    public static TweenHandle JTMove(this SceneObject target, Vector3 position, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.Position), Pack(position), duration, ease,
            static (in c, in _, _, current) => c.Transform().Position = current.AsVector3());

    /// <summary>
    /// The value carries a full position, but the setter writes X alone, so Y and Z stay free for
    /// other tweens such as JTMoveY.
    /// </summary>
    public static TweenHandle JTMoveX(this SceneObject target, float x, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.Position), Pack(target.Position with { X = x }), duration, ease,
            static (in c, in _, _, current) => c.Transform().SetPositionX(current.X));

    /// <summary>
    /// X and Z are equal at both ends and are ignored by the setter, which leaves them to whoever
    /// else changes them.
    /// </summary>
    public static TweenHandle JTMoveY(this SceneObject target, float y, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.Position), Pack(target.Position with { Y = y }), duration, ease,
            static (in c, in _, _, current) => c.Transform().SetPositionY(current.Y));

    /// <summary>
    /// The value runs from zero to the distance, and an update adds what it gained since the last
    /// one. When the value's X goes from 2 to 5, the object moves by 3 from wherever it is then.
    /// </summary>
    public static TweenHandle JTMoveBy(this SceneObject target, Vector3 by, float duration, JTEase ease) =>
        Start(Living(target), Vector4.Zero, Pack(by), duration, ease,
            static (in c, in _, previous, current) => c.Transform().Position += (current - previous).AsVector3());

    /// <summary>Meets another object, wherever that moves meanwhile. It never goes past it, whatever the ease.</summary>
    public static TweenHandle JTMoveDynamic(this SceneObject target, SceneObject followed, float duration, JTEase ease) =>
        Start(Living(target), new ContextParams(target, followed), Pack(target.Position), Pack(target.Position, 1),
            duration, ease,
            static (in c, in _, _, current) => c.Transform().Position =
                Vector3.Lerp(current.AsVector3(), ((SceneObject)c.Context2!).Position, Math.Clamp(current.W, 0, 1)));

    /// <summary>
    /// The end is relative to the parent, so the object still goes along when the parent moves
    /// during the tween.
    /// </summary>
    public static TweenHandle JTLocalMove(this SceneObject target, Vector3 position, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.LocalPosition), Pack(position), duration, ease,
            static (in c, in _, _, current) => c.Transform().LocalPosition = current.AsVector3());

    /// <summary>
    /// The Y and Z in the value are those at the call; they are never written back, so later
    /// changes to them survive.
    /// </summary>
    public static TweenHandle JTLocalMoveX(this SceneObject target, float x, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.LocalPosition), Pack(target.LocalPosition with { X = x }), duration, ease,
            static (in c, in _, _, current) => c.Transform().SetLocalPositionX(current.X));

    /// <summary>
    /// The differences add up to the last value minus zero, so with an ease that ends at 1 the
    /// total is the given distance, up to rounding.
    /// </summary>
    public static TweenHandle JTLocalMoveBy(this SceneObject target, Vector3 by, float duration, JTEase ease) =>
        Start(Living(target), Vector4.Zero, Pack(by), duration, ease,
            static (in c, in _, previous, current) => c.Transform().LocalPosition += (current - previous).AsVector3());

    /// <summary>
    /// W is 1 at both ends instead of Pack's default 0, so that an interpolation by ratios, if the
    /// caller chooses one, meets no zero there. The setter drops it.
    /// </summary>
    public static TweenHandle JTScale(
        this SceneObject target, Vector3 scale, float duration, JTEase ease,
        JTInterpolation interpolation = JTInterpolation.Lerp) =>
        Start(Living(target), Pack(target.LocalScale, 1), Pack(scale, 1), duration, ease,
            static (in c, in _, _, current) => c.Transform().LocalScale = current.AsVector3(), interpolation);

    /// <summary>
    /// Factors multiply, so the value starts at 1 and an update scales by current over previous:
    /// going from 1 through 2 to 3 gives 2 and then 1.5, together 3. W stays 1 to keep its own
    /// division from being 0 by 0. The value must not reach zero before the last update, since the
    /// next one divides by it.
    /// </summary>
    public static TweenHandle JTScaleBy(this SceneObject target, Vector3 by, float duration, JTEase ease) =>
        Start(Living(target), Vector4.One, Pack(by, 1), duration, ease,
            static (in c, in _, previous, current) => c.Transform().MultiplyScale((current / previous).AsVector3()));

    /// <summary>The path is disposed of with the tween.</summary>
    public static TweenHandle JTLocalPath(this SceneObject target, TweenPathData path, float duration, JTEase ease) =>
        TweenPathUtility.JTPath(path, duration, ease, new ContextParams(Living(target)),
                static (in c, in _, _, current) => c.Transform().LocalPosition = current.AsVector3())
            .BindLifetime(target);

    /// <summary>
    /// The value is the eased share of the path, from 0 to 1 in X. The setter evaluates the path at
    /// it, reading the path from the context where StartPath put it.
    /// </summary>
    public static TweenHandle JTPathSimple(this SceneObject target, SimpleTweenPathData path, float duration, JTEase ease) =>
        StartPath(target, path, duration, ease,
            static (in c, in _, _, current) => c.Transform().Position = c.GetRawData<SimpleTweenPathData>().Evaluate(current.X));

    /// <summary>
    /// The points of the path count as local positions, so the whole path moves along with the
    /// parent.
    /// </summary>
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
        // The three settings travel as one tuple. The setter reads them back with the same tuple
        // type, so a change to one side needs the same change on the other.
        context.SetRawData((path, rotationSpeed, rotationOffset));
        return Start(target, context, Vector4.Zero, Vector4.One, duration, ease, static (in c, in _, previous, current) =>
        {
            var (path, speed, offset) = c.GetRawData<(SimpleTweenPathData, float, float)>();
            var position = path.Evaluate(current.X);
            // The direction comes from two points of the path and not from where the object is, so
            // it doesn't turn when something else moves it.
            var step = position - path.Evaluate(previous.X);
            // The angle about z, counted from the y axis: a step along y gives 0, and one along
            // positive x gives Atan2(-1, 0), which is -90 degrees. The step's z is left out. A
            // step of 1e-5 or less is too short to have a direction and counts as 0.
            float direction = step.AsVector2().Length() > 1e-5f ? MathF.Atan2(-step.X, step.Y) * Angles.ToDegrees : 0;
            // The speed limits the turn of this one update, so a sharp bend is followed over
            // several updates.
            c.Transform().Rotation = TurnTowards(c.Transform().Rotation, Angles.FromEuler(0, 0, direction + offset), speed);
            c.Transform().Position = position;
        });
    }

    // Rotations take the shorter way round; Euler angles are interpolated numerically, full turns included.

    public static TweenHandle JTRotate(this SceneObject target, Quaternion rotation, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.Rotation), Pack(rotation), duration, ease,
            static (in c, in _, _, current) => c.Transform().Rotation = current.AsQuaternion(), JTInterpolation.Slerp);

    /// <summary>
    /// The start is read once, at the call. The setter writes the whole local rotation, so turns
    /// made by others meanwhile are overwritten.
    /// </summary>
    public static TweenHandle JTLocalRotate(this SceneObject target, Quaternion rotation, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.LocalRotation), Pack(rotation), duration, ease,
            static (in c, in _, _, current) => c.Transform().LocalRotation = current.AsQuaternion(), JTInterpolation.Slerp);

    /// <summary>As <see cref="JTLocalRotate"/>, with the end given as angles.</summary>
    public static TweenHandle JTLocalRotateEuler(this SceneObject target, Vector3 angles, float duration, JTEase ease) =>
        target.JTLocalRotate(Angles.FromEuler(angles), duration, ease);

    /// <summary>
    /// The components are plain numbers here: from 350 to 10 the angle runs back through 180, where
    /// JTRotate would turn by 20 degrees.
    /// </summary>
    public static TweenHandle JTEuler(this SceneObject target, Vector3 angles, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.EulerAngles), Pack(angles), duration, ease,
            static (in c, in _, _, current) => c.Transform().EulerAngles = current.AsVector3());

    /// <summary>
    /// Because zero and the given angles are interpolated as numbers, 360 about an axis is spread
    /// over the tween as a full turn, where a quaternion end would equal the start.
    /// </summary>
    public static TweenHandle JTEulerBy(this SceneObject target, Vector3 by, float duration, JTEase ease) =>
        Start(Living(target), Vector4.Zero, Pack(by), duration, ease,
            static (in c, in _, previous, current) => c.Transform().EulerAngles += (current - previous).AsVector3());

    public static TweenHandle JTLocalEuler(this SceneObject target, Vector3 angles, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.LocalEulerAngles), Pack(angles), duration, ease,
            static (in c, in _, _, current) => c.Transform().LocalEulerAngles = current.AsVector3());

    /// <summary>
    /// Reads the local angles anew at an update and adds the difference, so another tween may turn
    /// the object at the same time.
    /// </summary>
    public static TweenHandle JTLocalEulerBy(this SceneObject target, Vector3 by, float duration, JTEase ease) =>
        Start(Living(target), Vector4.Zero, Pack(by), duration, ease,
            static (in c, in _, previous, current) => c.Transform().LocalEulerAngles += (current - previous).AsVector3());

    // Shakes are additive, and leave the object where it would be without them.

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
        // Turns the share into an absolute change: a width of 2 and a strength of 0.25 give 0.5.
        // It is fixed here, so later changes of the width don't alter the swing.
        float width = Living(target).LocalScale.X * strength;
        // The ends differ in W alone, which makes W the share of time passed, while the width and
        // frequency in X and Y stay constant for Squash. The ease has to be linear, as Squash
        // shapes the swing itself.
        return Start(target, new Vector4(width, frequency, 0, 0), new Vector4(width, frequency, 0, 1), duration, JTEase.Linear,
            static (in c, in _, previous, current) =>
            {
                var scale = c.Transform().LocalScale;
                // Takes off the last swing before adding the new one, which keeps changes made by
                // others. Squash is 0 at both ends of the time, so nothing is left over.
                float x = scale.X - Squash(previous) + Squash(current);
                // Keeps width times height: 2 by 3 stretched to a width of 2.5 becomes 2.4 high.
                // This divides by the new width, hence the limit on the strength.
                c.Transform().LocalScale = new Vector3(x, scale.X * scale.Y / x, scale.Z);
            });
    }

    /// <summary>The same swing for whatever else: the callback gets the factors for width and height.</summary>
    public static TweenHandle JTSquashAndStretch<T>(
        float strength, float frequency, float duration, T context, Action<T, Vector2> onUpdate) where T : unmanaged
    {
        // The callback takes the first slot, from which the setter casts it back, and the caller's
        // value goes into the raw data.
        var bag = new ContextParams(onUpdate);
        bag.SetRawData(context);
        // No object is bound to this tween, so a caller whose context can go away has to kill it
        // through the handle.
        return TweenUtility.AnimateValue(
            new Vector4(strength, frequency, 0, 0), new Vector4(strength, frequency, 0, 1), duration, JTEase.Linear, bag,
            static (in c, in _, _, current) =>
            {
                // This is a factor about 1 and not a difference, so the callback should apply it
                // to the original size and not to the last result.
                float x = 1 + Squash(current);
                ((Action<T, Vector2>)c.Context1!)(c.GetRawData<T>(), new Vector2(x, 1 / x));
            });
    }

    static Vector4 Pack(Vector3 value, float w = 0) => new(value, w);

    static Vector4 Pack(Quaternion value) => value.AsVector4();

    /// <summary>
    /// Setters reach the object through the context, which lets them be static lambdas that capture
    /// nothing.
    /// </summary>
    static SceneObject Transform(this in ContextParams context) => context.Target<SceneObject>();

    /// <summary>
    /// Returns its argument so that the check fits into an argument list or an expression.
    /// </summary>
    static SceneObject Living(SceneObject target)
    {
        target.ThrowIfNull();
        return target;
    }

    /// <summary>
    /// Shared by the simple paths in world and local space. The setter has to read the raw data as
    /// SimpleTweenPathData and take the share of the path from X.
    /// </summary>
    static TweenHandle StartPath(SceneObject target, SimpleTweenPathData path, float duration, JTEase ease, TweenSetter setter)
    {
        var context = new ContextParams(Living(target));
        context.SetRawData(path);
        return Start(target, context, Vector4.Zero, Vector4.One, duration, ease, setter);
    }

    /// <summary>
    /// Turns by at most the given degrees, and lands exactly on the end once that is within reach.
    /// Both quaternions must be of unit length.
    /// </summary>
    static Quaternion TurnTowards(Quaternion from, Quaternion to, float maxDegrees)
    {
        // The dot product is the cosine of half the angle, hence the 2: for 90 degrees it is
        // 0.707. Its absolute value is taken because a quaternion and its negative are the same
        // rotation, and Min keeps a product rounded above 1 from making Acos return NaN.
        float angle = 2 * MathF.Acos(MathF.Min(MathF.Abs(Quaternion.Dot(from, to)), 1)) * Angles.ToDegrees;
        // With 90 degrees to go and 30 allowed, this goes a third of the way. Equal rotations take
        // the first branch, so there is no division by an angle of 0.
        return angle <= maxDegrees ? to : Quaternion.Slerp(from, to, maxDegrees / angle);
    }

    /// <summary>The strength in x and frequency in y, at the time in w: it swells in the first quarter, then dies away.</summary>
    static float Squash(Vector4 swing)
    {
        // Both branches give 1 at 0.25, so the envelope has no jump. At 0.125 and at 0.625 the
        // argument of SmoothStep is 0.5, halfway up and halfway down.
        float envelope = swing.W < 0.25f ? Mathx.SmoothStep(swing.W * 4) : 1 - Mathx.SmoothStep((swing.W - 0.25f) / 0.75f);
        // The sine may stop anywhere in its swing when the time is over; it is the envelope, 0 by
        // then, that brings the result to rest.
        return envelope * swing.X * MathF.Sin(swing.W * swing.Y);
    }
}
