namespace Foundation.Async;

/// <summary>A user's way out of an <see cref="AsyncPipeline"/>; dispose of it once.</summary>
public readonly struct PipelineExiter : IDisposable
{
    readonly AsyncPipeline m_pipeline;
    readonly object m_user;

    internal PipelineExiter(AsyncPipeline pipeline, object user) => (m_pipeline, m_user) = (pipeline, user);

    public void Dispose() => m_pipeline.Exit(m_user);
}
