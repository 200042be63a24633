namespace Foundation.Async;

/// <summary>How an <see cref="AsyncPipeline"/> is exited and unlocked.</summary>
public interface IAsyncPipeline
{
    /// <summary>Ends what <see cref="AsyncPipeline.Enter"/> began.</summary>
    void Exit(object user);

    /// <summary>Ends what <see cref="AsyncPipeline.LockAsync"/> began.</summary>
    void Unlock(object locker);
}
