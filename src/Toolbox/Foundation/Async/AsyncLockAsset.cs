using System.Runtime.CompilerServices;

namespace Foundation.Async;

/// <summary>Names an <see cref="AsyncLock"/>, so that scene components can share it.</summary>
public sealed class AsyncLockAsset : UniqueScriptableObject<AsyncLockAsset>
{
    AsyncLock? m_lock;

    public AsyncLock Lock => Original.m_lock ??= new AsyncLock(Name);

    public bool IsLocked => Lock.IsLocked;

    /// <inheritdoc cref="AsyncLock.CanLock"/>
    public bool CanLock(object locker) => Lock.CanLock(locker);

    /// <inheritdoc cref="AsyncLock.LockAsync"/>
    public Promise<AsyncLockReleaser> LockAsync(
        object locker, CancellationToken ct = default, [CallerFilePath] string file = "", [CallerLineNumber] int line = 0) =>
        Lock.LockAsync(locker, ct, file, line);

    /// <inheritdoc cref="AsyncLock.RejectAll"/>
    public int RejectAll() => Lock.RejectAll();
}
