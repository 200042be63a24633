namespace Foundation.Rendering;

/// <summary>A request for a frame rate, which holds until it is disposed of. The default value stands for none.</summary>
public readonly record struct FPSRequestHandle(int Id) : IDisposable
{
    public bool IsValid => AdaptiveFPSService.Instance.IsValidHandle(this);

    public void Dispose()
    {
        if (IsValid) AdaptiveFPSService.Instance.RemoveFPSRequester(this);
    }
}
