/*
 * Turns scene objects in three ways. Quaternion methods interpolate with Slerp from the rotation
 * at the call. Methods for Euler angles interpolate the three numbers with the default Lerp. The
 * By methods tween an offset from zero and add only its growth at each step, so they build on
 * whatever rotation the object has then.
 */
using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using static Foundation.Tweening.PropertyTween;

namespace Foundation.Tweening;

/// <summary>Rotations take the shorter way round; Euler angles are interpolated numerically, full turns included.</summary>
public static partial class TweenTransformExtensions
{
    /// <summary>
    /// Slerp negates the end when the dot product is negative, so a turn of 350 degrees becomes one
    /// of 10 the other way.
    /// </summary>
    public static TweenHandle JTRotate(this SceneObject target, Quaternion rotation, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.Rotation), Pack(rotation), duration, ease,
            static (in c, in _, _, current) => c.Transform().Rotation = current.AsQuaternion(), JTInterpolation.Slerp);

    public static TweenHandle JTLocalRotate(this SceneObject target, Quaternion rotation, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.LocalRotation), Pack(rotation), duration, ease,
            static (in c, in _, _, current) => c.Transform().LocalRotation = current.AsQuaternion(), JTInterpolation.Slerp);

    /// <summary>As <see cref="JTLocalRotate"/>, with the end given as angles.</summary>
    public static TweenHandle JTLocalRotateEuler(this SceneObject target, Vector3 angles, float duration, JTEase ease) =>
        target.JTLocalRotate(Angles.FromEuler(angles), duration, ease);

    /// <summary>
    /// Goes by the numbers alone: from 350 to 10 it turns back through 340 degrees.
    /// </summary>
    public static TweenHandle JTEuler(this SceneObject target, Vector3 angles, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.EulerAngles), Pack(angles), duration, ease,
            static (in c, in _, _, current) => c.Transform().EulerAngles = current.AsVector3());

    /// <summary>
    /// By 90 degrees, going from progress 0.25 to 0.5 adds 22.5. Other code may turn the object
    /// meanwhile without being overwritten.
    /// </summary>
    public static TweenHandle JTEulerBy(this SceneObject target, Vector3 by, float duration, JTEase ease) =>
        Start(Living(target), Vector4.Zero, Pack(by), duration, ease,
            static (in c, in _, previous, current) => c.Transform().EulerAngles += (current - previous).AsVector3());

    /// <summary>
    /// Overwrites all three angles, so other changes to the local rotation are lost at the next
    /// step.
    /// </summary>
    public static TweenHandle JTLocalEuler(this SceneObject target, Vector3 angles, float duration, JTEase ease) =>
        Start(Living(target), Pack(target.LocalEulerAngles), Pack(angles), duration, ease,
            static (in c, in _, _, current) => c.Transform().LocalEulerAngles = current.AsVector3());

    /// <summary>
    /// Works on the angles as they are at each step, not on those at the start.
    /// </summary>
    public static TweenHandle JTLocalEulerBy(this SceneObject target, Vector3 by, float duration, JTEase ease) =>
        Start(Living(target), Vector4.Zero, Pack(by), duration, ease,
            static (in c, in _, previous, current) => c.Transform().LocalEulerAngles += (current - previous).AsVector3());
}
