using Engine.Maths;
using Engine.Objects;

namespace Foundation.Tweening;

/// <summary>An ease drawn as a curve from 0 to 1.</summary>
public sealed class CustomEaseAsset : DataAsset
{
    CustomEaseHandle? m_handle;

    [Authored] public Curve Curve { get; set; } = Curve.Straight(0, 0, 1, 1);

    [Authored] public int SampleCount { get; set; } = JTNativeEaseFunctions.DEFAULT_SAMPLE_COUNT;

    public CustomEaseHandle Handle => m_handle ??= JTNativeEaseFunctions.GenerateCustomEase(Curve, SampleCount);

    public static implicit operator JTEase(CustomEaseAsset asset) => asset.Handle;
}

/// <summary>A handle to an ease made from a curve, valid for the rest of the process.</summary>
public readonly record struct CustomEaseHandle(int Index)
{
    public JTEase ToEase() => (JTEase)Index;

    public static implicit operator JTEase(CustomEaseHandle handle) => handle.ToEase();
}
