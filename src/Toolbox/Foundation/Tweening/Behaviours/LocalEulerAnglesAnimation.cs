/*
 * Lets the base class animate an object's local rotation as a vector of Euler angles, not as a
 * quaternion.
 */
using System.Numerics;

namespace Foundation.Tweening;

/// <inheritdoc cref="AnimationBase"/>
public sealed class LocalEulerAnglesAnimation : AnimationBase<SceneObject, Vector3>
{
    protected override Vector3 Value
    {
        get => Target!.LocalEulerAngles;
        set => Target!.LocalEulerAngles = value;
    }
}
