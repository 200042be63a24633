using Foundation.Unmanaged;

namespace Foundation.Timing;

/// <summary>An event that waits in the <see cref="TimedScheduler"/>. The default handle is of none.</summary>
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
