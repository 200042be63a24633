namespace Foundation.Async;

/// <summary>The ways out of an <see cref="AsyncPipeline"/>.</summary>
public interface IAsyncPipeline
{
    /// <summary>Ends what <see cref="AsyncPipeline.Enter"/> began.</summary>
    void Exit(object user);

    /// <summary>Ends what <see cref="AsyncPipeline.LockAsync"/> began.</summary>
    void Unlock(object locker);
}
