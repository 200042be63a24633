using Engine.UI;

namespace Foundation.Tweening;

/// <inheritdoc cref="AnimationBase"/>
public sealed class GraphicAlphaAnimation : AnimationBase<Graphic, float>
{
    protected override float Value
    {
        get => Target!.Color.A;
        set => Target!.Color = Target.Color.WithAlpha(value);
    }
}
