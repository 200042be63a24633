namespace Foundation.Async;

/// <summary>A locker's hold on an <see cref="AsyncPipeline"/>; dispose of it once.</summary>
public readonly struct PipelineUnlocker : IDisposable
{
    readonly AsyncPipeline m_pipeline;
    readonly object m_locker;

    internal PipelineUnlocker(AsyncPipeline pipeline, object locker) => (m_pipeline, m_locker) = (pipeline, locker);

    public void Dispose() => m_pipeline.Unlock(m_locker);
}
