namespace Engine.Objects;

/// <summary>
/// Base of everything that can be destroyed while others still hold a reference to it.
/// <c>==</c> and <c>!=</c> treat a destroyed object as null, so write <c>if (target != null)</c>; pattern tests,
/// <c>?.</c> and <c>??</c> would miss it and do not compile. <see cref="object.ReferenceEquals"/> tells the two apart.
/// </summary>
public abstract class EngineObject
{
    static int s_lastId;

    public string Name { get; set => Set(ref field, value); } = "";

    /// <summary>Positive, and never given twice in one run.</summary>
    public int InstanceId { get; } = Interlocked.Increment(ref s_lastId);

    /// <summary>True from <see cref="Destroy"/> on, though the object is torn down only at the frame's end.</summary>
    public bool IsDestroyed => Life != LifeState.Alive;

    /// <summary>Destroyed, and its components have had their last calls.</summary>
    public bool IsTornDown => Life == LifeState.Dead;

    internal LifeState Life { get; private protected set; }

    public static bool operator ==(EngineObject? a, EngineObject? b)
    {
        if (ReferenceEquals(a, b)) return true;
        if (ReferenceEquals(a, null)) return b!.IsDestroyed;
        return ReferenceEquals(b, null) && a.IsDestroyed;
    }

    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);

    /// <summary>Makes the object read as null now, and tears it down at the frame's end or after the delay.</summary>
    public void Destroy(float delaySeconds = 0)
    {
        if (delaySeconds > 0) DestroyQueue.EnqueueDelayed(this, delaySeconds);
        else if (!IsDestroyed) DestroyQueue.Enqueue(this);
    }

    /// <summary>Tears the object down before the call returns.</summary>
    public void DestroyNow()
    {
        if (Life == LifeState.Dead) return;
        if (Life == LifeState.Alive) MarkDestroyed();
        TearDown();
    }

    public sealed override bool Equals(object? other) => ReferenceEquals(this, other);

    public sealed override int GetHashCode() => InstanceId;

    public override string ToString() => $"{Name} ({GetType().Name})";

    /// <summary>Marks the object and its parts as destroyed, so that they are no longer found.</summary>
    internal virtual void MarkDestroyed() => Life = LifeState.PendingDestroy;

    /// <summary>Runs the last callbacks and frees what the object holds. Afterwards setters that use <see cref="Set"/> throw.</summary>
    internal virtual void TearDown() => Life = LifeState.Dead;

    /// <summary>For setters: takes over a value, and tells whether it is another one.</summary>
    /// <exception cref="DestroyedObjectException">The object has been torn down.</exception>
    protected bool Set<T>(ref T field, T value)
    {
        ThrowIfDead();
        if (EqualityComparer<T>.Default.Equals(field, value)) return false;
        field = value;
        return true;
    }

    internal void ThrowIfDead()
    {
        if (Life == LifeState.Dead) throw new DestroyedObjectException(this);
    }
}

/// <summary>Thrown when a destroyed object is written to.</summary>
public sealed class DestroyedObjectException(EngineObject target)
    : InvalidOperationException($"{target} has been destroyed, but something still writes to it.");

enum LifeState : byte
{
    Alive,

    /// <summary>Reads as missing; the last callbacks are still to come and may use the object.</summary>
    PendingDestroy,

    Dead,
}
