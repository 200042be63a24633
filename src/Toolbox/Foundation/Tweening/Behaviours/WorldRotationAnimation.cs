/*
 * Lets the base class animate an object's world rotation as a quaternion.
 */
using System.Numerics;

namespace Foundation.Tweening;

/// <inheritdoc cref="AnimationBase"/>
public sealed class WorldRotationAnimation : AnimationBase<SceneObject, Quaternion>
{
    /// <summary>
    /// Slerp keeps the blended quaternion a unit one, which a plain Lerp doesn't.
    /// </summary>
    protected override JTInterpolation Interpolation => JTInterpolation.Slerp;

    protected override Quaternion Value
    {
        get => Target!.Rotation;
        set => Target!.Rotation = value;
    }
}
