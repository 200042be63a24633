namespace Foundation.Rendering;

/// <summary>Asks for a frame rate while it is on.</summary>
public abstract class FPSRequester(FPSMode mode) : Component
{
    FPSRequestHandle m_handle;

    public override void OnEnable() => m_handle = AdaptiveFPSService.Instance.AddFPSRequester(this, mode);

    public override void OnDisable()
    {
        m_handle.Dispose();
        m_handle = default;
    }
}
