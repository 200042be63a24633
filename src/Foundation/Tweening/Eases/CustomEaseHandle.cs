namespace Foundation.Tweening;

/// <summary>A handle to an ease made from a curve, valid for the rest of the process.</summary>
public readonly record struct CustomEaseHandle(int Index)
{
    public JTEase ToEase() => (JTEase)Index;

    public static implicit operator JTEase(CustomEaseHandle handle) => handle.ToEase();
}
