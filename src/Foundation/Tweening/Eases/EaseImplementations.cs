namespace Foundation.Tweening;

/// <summary>The formulas behind the eases, from 0 to 1. They run only once each, to fill the tables that motions read.</summary>
public static class EaseImplementations
{
    const float Overshoot = 1.70158f;
    const float InOutOvershoot = Overshoot + 1.525f;

    /// <summary>What is closer to an end than this counts as the end.</summary>
    const float Epsilon = 1.1920929e-7f;

    /// <summary>The formulas in the order of <see cref="JTEase"/>, each with the ease that plays the motion backwards.</summary>
    internal static readonly (Func<float, float> Formula, JTEase Reverse)[] All =
    [
        (Linear, JTEase.Linear),
        (InQuad, JTEase.OutQuad),
        (OutQuad, JTEase.InQuad),
        (InOutQuad, JTEase.InOutQuad),
        (InQuint, JTEase.OutQuint),
        (OutQuint, JTEase.InQuint),
        (InOutQuint, JTEase.InOutQuint),
        (InBack, JTEase.OutBack),
        (OutBack, JTEase.InBack),
        (InOutBack, JTEase.InOutBack),
        (InElastic, JTEase.OutElastic),
        (OutElastic, JTEase.InElastic),
        (InOutElastic, JTEase.InOutElastic),
        (InBounce, JTEase.OutBounce),
        (OutBounce, JTEase.InBounce),
        (InOutBounce, JTEase.InOutBounce),
        (InSine, JTEase.OutSine),
        (OutSine, JTEase.InSine),
        (InOutSine, JTEase.InOutSine),
        (Pow_1_3, JTEase.Pow_1_3),
        (LoopBackQuad, JTEase.LoopBackQuad),
        (OutInQuad, JTEase.OutInQuad),
        (InExpo, JTEase.OutExpo),
        (OutExpo, JTEase.InExpo),
        (InOutExpo, JTEase.InOutExpo),
        (OutInExpo, JTEase.OutInExpo),
        (OutInQuint, JTEase.OutInQuint),
        (SmoothStep, JTEase.SmoothStep),
        (InCubic, JTEase.OutCubic),
        (OutCubic, JTEase.InCubic),
        (InOutCubic, JTEase.InOutCubic),
    ];

    public static float Linear(float t) => t;

    public static float InQuad(float t) => t * t;

    public static float OutQuad(float t) => 1 - InQuad(1 - t);

    public static float InOutQuad(float t) => InOut(t, InQuad);

    public static float OutInQuad(float t) => OutIn(t, InQuad);

    public static float InCubic(float t) => t * t * t;

    public static float OutCubic(float t) => 1 - InCubic(1 - t);

    public static float InOutCubic(float t) => InOut(t, InCubic);

    public static float InQuint(float t) => t * t * t * t * t;

    public static float OutQuint(float t) => 1 - InQuint(1 - t);

    public static float InOutQuint(float t) => InOut(t, InQuint);

    public static float OutInQuint(float t) => OutIn(t, InQuint);

    public static float InBack(float t) => Back(t, Overshoot);

    public static float OutBack(float t) => 1 - InBack(1 - t);

    public static float InOutBack(float t) => InOut(t, static t => Back(t, InOutOvershoot));

    public static float InElastic(float t) => -Pow2(10 * t - 10) * MathF.Sin((10 * t - 10.75f) * (MathF.Tau / 3));

    public static float OutElastic(float t) => 1 + Pow2(-10 * t) * MathF.Sin((10 * t - 0.75f) * (MathF.Tau / 3));

    public static float InOutElastic(float t)
    {
        float wave = MathF.Sin((20 * t - 11.125f) * (MathF.Tau / 4.5f)) / 2;
        return t < 0.5f ? -wave * Pow2(20 * t - 10) : 1 + wave * Pow2(10 - 20 * t);
    }

    public static float InBounce(float t) => 1 - OutBounce(1 - t);

    public static float OutBounce(float t) => t switch
    {
        < 1 / 2.75f => Hop(t, 0, 0),
        < 2 / 2.75f => Hop(t, 1.5f, 0.75f),
        < 2.5f / 2.75f => Hop(t, 2.25f, 0.9375f),
        _ => Hop(t, 2.625f, 0.984375f),
    };

    public static float InOutBounce(float t) => InOut(t, InBounce);

    public static float InSine(float t) => 1 - MathF.Cos(t * MathF.PI / 2);

    public static float OutSine(float t) => MathF.Sin(t * MathF.PI / 2);

    public static float InOutSine(float t) => (1 - MathF.Cos(t * MathF.PI)) / 2;

    public static float InExpo(float t) => t < Epsilon ? 0 : Pow2(10 * t - 10);

    public static float OutExpo(float t) => 1 - InExpo(1 - t);

    public static float InOutExpo(float t) => InOut(t, InExpo);

    public static float OutInExpo(float t) => OutIn(t, InExpo);

    public static float Pow_1_3(float t) => MathF.Pow(t, 1.3f);

    public static float LoopBackQuad(float t) => 1 - 4 * InQuad(t - 0.5f);

    public static float SmoothStep(float t) => t * t * (3 - 2 * t);

    /// <summary>The first half plays the ease, the second half plays it backwards and upside down.</summary>
    static float InOut(float t, Func<float, float> easeIn) => t < 0.5f ? easeIn(2 * t) / 2 : 1 - easeIn(2 - 2 * t) / 2;

    static float OutIn(float t, Func<float, float> easeIn) =>
        t < 0.5f ? (1 - easeIn(1 - 2 * t)) / 2 : (1 + easeIn(2 * t - 1)) / 2;

    static float Back(float t, float overshoot) => t * t * ((overshoot + 1) * t - overshoot);

    static float Pow2(float exponent) => MathF.Pow(2, exponent);

    /// <summary>One arc of a bouncing ball; the middle is measured in 1/2.75 of the whole time.</summary>
    static float Hop(float t, float middle, float height) => 7.5625f * InQuad(t - middle / 2.75f) + height;
}
