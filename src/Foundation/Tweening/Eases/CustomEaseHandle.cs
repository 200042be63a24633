namespace Foundation.Tweening;

/// <summary>An ease made of a curve. It is good for the rest of the process.</summary>
public readonly record struct CustomEaseHandle(int Index)
{
    public JTEase ToEase() => (JTEase)Index;

    public static implicit operator JTEase(CustomEaseHandle handle) => handle.ToEase();
}
