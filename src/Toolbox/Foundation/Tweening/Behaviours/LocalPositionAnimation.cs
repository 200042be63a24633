/*
 * Lets the base class animate an object's position relative to its parent through Target.
 */
using System.Numerics;

namespace Foundation.Tweening;

/// <inheritdoc cref="AnimationBase"/>
public sealed class LocalPositionAnimation : AnimationBase<SceneObject, Vector3>
{
    protected override Vector3 Value
    {
        get => Target!.LocalPosition;
        set => Target!.LocalPosition = value;
    }
}
