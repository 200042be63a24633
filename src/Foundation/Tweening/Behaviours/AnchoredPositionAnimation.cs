using System.Numerics;
using Engine.UI;

namespace Foundation.Tweening;

/// <inheritdoc cref="AnimationBase"/>
public sealed class AnchoredPositionAnimation : AnimationBase<Rect, Vector2>
{
    protected override Vector2 Value
    {
        get => Target!.AnchoredPosition;
        set => Target!.AnchoredPosition = value;
    }
}
