namespace Foundation.Async;

/// <summary>A user's handle for leaving an <see cref="AsyncPipeline"/>.</summary>
public struct PipelineExiter(IAsyncPipeline pipeline, object user) : IDisposable
{
    IAsyncPipeline? m_pipeline = pipeline;

    public void Dispose()
    {
        m_pipeline?.Exit(user);
        m_pipeline = null;
    }
}
