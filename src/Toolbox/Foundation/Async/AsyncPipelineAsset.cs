namespace Foundation.Async;

/// <summary>Names an <see cref="AsyncPipeline"/>, so that scene components can share it.</summary>
public sealed class AsyncPipelineAsset : UniqueScriptableObject<AsyncPipelineAsset>, IAsyncPipeline
{
    AsyncPipeline? m_pipeline;

    public AsyncPipeline Pipeline => Original.m_pipeline ??= new AsyncPipeline(Name);

    /// <inheritdoc cref="AsyncPipeline.IsFree"/>
    public bool IsFree => Pipeline.IsFree;

    /// <inheritdoc cref="AsyncPipeline.IsLocked"/>
    public bool IsLocked => Pipeline.IsLocked;

    /// <inheritdoc cref="AsyncPipeline.Enter"/>
    public PipelineExiter Enter(object user) => Pipeline.Enter(user);

    /// <inheritdoc cref="AsyncPipeline.LockAsync"/>
    public Promise<PipelineUnlocker> LockAsync(object locker) => Pipeline.LockAsync(locker);

    public void Exit(object user) => Pipeline.Exit(user);

    public void Unlock(object locker) => Pipeline.Unlock(locker);
}
