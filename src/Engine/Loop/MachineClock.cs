namespace Engine.Loop;

/// <summary>A source of time that also knows how long the machine has been on. <see cref="SteadyClock"/> needs that.</summary>
public abstract class MachineClock : TimeProvider
{
    /// <summary>Runs forward only, also while the machine sleeps. A stopwatch may stand still then.</summary>
    public abstract TimeSpan SinceBoot { get; }

    /// <summary>Different after each boot; empty where the system doesn't tell.</summary>
    public abstract string BootId { get; }

    /// <summary>Whether the system has set its clock by the network; null where it doesn't tell.</summary>
    public abstract bool? IsSynchronized { get; }
}
