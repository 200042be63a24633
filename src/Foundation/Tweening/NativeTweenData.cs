using System.Numerics;

namespace Foundation.Tweening;

/// <summary>The unmanaged state of a running tween: all that changes per frame, and all that worker threads touch.</summary>
public struct NativeTweenData
{
    public TweenHandle Handle;
    public Vector4 StartValue;
    public Vector4 EndValue;

    /// <summary>One over the seconds of one play; infinite for a tween that ends at once.</summary>
    public float InverseDuration;

    public JTEase Ease;
    public JTInterpolation Interpolation;

    /// <summary>Seconds since the start; below 0 while a delay runs.</summary>
    public float Time;

    /// <summary>How much of the play has passed, from 0 to 1.</summary>
    public float NormalizedTime;

    public Vector4 PreviousValue;
    public Vector4 CurrentValue;

    internal void Advance(float seconds, float[][] eases)
    {
        Time += seconds;
        float played = Time * InverseDuration;
        NormalizedTime = played < 0 ? 0 : played < 1 ? played : 1;
        PreviousValue = CurrentValue;
        CurrentValue = ValueAt(NormalizedTime, eases);
    }

    internal readonly Vector4 ValueAt(float normalizedTime, float[][] eases) => JTNativeInterpolationFunctions.Interpolate(
        StartValue, EndValue, JTNativeEaseFunctions.Sample(eases[(int)Ease], normalizedTime), Interpolation);
}
