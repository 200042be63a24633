/*
 * Lets the base class animate an object's local rotation as a quaternion.
 */
using System.Numerics;

namespace Foundation.Tweening;

/// <inheritdoc cref="AnimationBase"/>
public sealed class LocalRotationAnimation : AnimationBase<SceneObject, Quaternion>
{
    /// <summary>
    /// Slerp turns along the arc between two rotations at an even rate.
    /// </summary>
    protected override JTInterpolation Interpolation => JTInterpolation.Slerp;

    protected override Quaternion Value
    {
        get => Target!.LocalRotation;
        set => Target!.LocalRotation = value;
    }
}
