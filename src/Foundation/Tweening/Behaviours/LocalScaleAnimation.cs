using System.Numerics;
using Engine.Objects;

namespace Foundation.Tweening;

/// <inheritdoc cref="AnimationBase"/>
public sealed class LocalScaleAnimation : AnimationBase<SceneObject, Vector3>
{
    /// <summary>Grows by equal factors rather than equal steps.</summary>
    [Authored] public bool UseGerpInterpolation { get; set; }

    protected override JTInterpolation Interpolation => UseGerpInterpolation ? JTInterpolation.Gerp : JTInterpolation.Lerp;

    protected override Vector3 Value
    {
        get => Target!.LocalScale;
        set => Target!.LocalScale = value;
    }
}
