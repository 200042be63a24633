/*
 * Lets the base class animate an image's fill amount by reading and writing it on Target.
 */
using Engine.UI;

namespace Foundation.Tweening;

/// <inheritdoc cref="AnimationBase"/>
public sealed class FillAmountAnimation : AnimationBase<Image, float>
{
    protected override float Value
    {
        get => Target!.FillAmount;
        set => Target!.FillAmount = value;
    }
}
