using System.Numerics;

namespace Foundation.Tweening;

/// <summary>Starts a tween that fails, to see how that is reported.</summary>
public sealed class TestTweenExceptions : Component
{
    public override void OnCreate() => TweenUtility.AnimateValue(Vector4.Zero, Vector4.One, 1, JTEase.Linear, default,
        static (in _, in _, _, _) => throw new InvalidOperationException("Test exception"));
}
