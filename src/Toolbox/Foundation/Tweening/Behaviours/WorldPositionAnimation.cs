/*
 * Lets the base class animate an object's position in the world, not relative to its parent.
 */
using System.Numerics;

namespace Foundation.Tweening;

/// <inheritdoc cref="AnimationBase"/>
public sealed class WorldPositionAnimation : AnimationBase<SceneObject, Vector3>
{
    protected override Vector3 Value
    {
        get => Target!.Position;
        set => Target!.Position = value;
    }
}
