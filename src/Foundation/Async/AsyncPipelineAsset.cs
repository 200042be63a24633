namespace Foundation.Async;

/// <summary>Names an <see cref="AsyncPipeline"/>, so that scene components can share it.</summary>
public sealed class AsyncPipelineAsset : UniqueScriptableObject<AsyncPipelineAsset>
{
    AsyncPipeline? m_pipeline;

    public AsyncPipeline Pipeline => Original.m_pipeline ??= new AsyncPipeline(Name);
}
