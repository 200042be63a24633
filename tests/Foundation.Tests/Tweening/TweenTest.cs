using System.Numerics;
using Foundation.Tests.Promises;
using Foundation.Tweening;

namespace Foundation.Tests.Tweening;

/// <summary>
/// Base of tests in which something moves. A frame lasts a tenth of the second that a tween takes, unless said otherwise.
/// </summary>
public abstract class TweenTest : PromiseTest
{
    protected const float Frame = 1 / 32f;

    /// <summary>The values that the tweens of <see cref="Start"/> have passed to their setter.</summary>
    protected List<float> Shown { get; } = [];

    protected TweenHandle Start(
        float from, float to, float duration, JTEase ease = JTEase.Linear, bool updateImmediately = false) =>
        TweenManager.Instance.Add(new Vector4(from), new Vector4(to), duration, ease, JTInterpolation.Lerp, new ContextParams(this),
            static (in c, in _, _, current) => ((TweenTest)c.Context1!).Shown.Add(current.X), updateImmediately);

    protected static void RunFrames(int count) => RunFrames(count, Frame);
}
