/*
 * Lets the base class animate a UI graphic's whole colour, alpha included, through Target.
 */
using Engine.Maths;
using Engine.UI;

namespace Foundation.Tweening;

/// <inheritdoc cref="AnimationBase"/>
public sealed class GraphicColorAnimation : AnimationBase<Graphic, Color>
{
    protected override Color Value
    {
        get => Target!.Color;
        set => Target!.Color = value;
    }
}
