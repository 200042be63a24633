using Engine.UI;

namespace Foundation.Tweening;

/// <inheritdoc cref="AnimationBase"/>
public sealed class CanvasGroupAlphaAnimation : AnimationBase<CanvasGroup, float>
{
    protected override float Value
    {
        get => Target!.Alpha;
        set => Target!.Alpha = value;
    }
}
