namespace Foundation.Async;

/// <summary>A locker's hold on an <see cref="AsyncPipeline"/>.</summary>
public struct PipelineUnlocker(IAsyncPipeline pipeline, object locker) : IDisposable
{
    IAsyncPipeline? m_pipeline = pipeline;

    public void Dispose()
    {
        m_pipeline?.Unlock(locker);
        m_pipeline = null;
    }
}
