namespace Foundation.Async;

/// <summary>Names an <see cref="AsyncLock"/>, so that scene components can share it.</summary>
public sealed class AsyncLockAsset : UniqueScriptableObject<AsyncLockAsset>
{
    AsyncLock? m_lock;

    public AsyncLock Lock => Original.m_lock ??= new AsyncLock(Name);
}
