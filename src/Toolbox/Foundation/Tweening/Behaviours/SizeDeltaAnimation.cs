/*
 * Lets the base class animate the size delta of a UI rectangle through Target.
 */
using System.Numerics;
using Engine.UI;

namespace Foundation.Tweening;

/// <inheritdoc cref="AnimationBase"/>
public sealed class SizeDeltaAnimation : AnimationBase<Rect, Vector2>
{
    protected override Vector2 Value
    {
        get => Target!.SizeDelta;
        set => Target!.SizeDelta = value;
    }
}
