using Foundation.Unmanaged;

namespace Foundation.Timing;

/// <summary>A handle to a pending event of the <see cref="TimedScheduler"/>. The default value refers to none.</summary>
public readonly struct ScheduledEventHandle(UFreeListAccessor<bool> isActive) : IDisposable
{
    /// <summary>False once the event has happened for the last time or was cancelled.</summary>
    public bool IsActive => isActive.IsValid && isActive.Value;

    public void Cancel()
    {
        if (isActive.IsValid) isActive.Value = false;
    }

    /// <summary>As <see cref="Cancel"/>, and frees the handle's place at once.</summary>
    public void Dispose() => isActive.TryFree();
}
