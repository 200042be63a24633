using Engine.Loop;

namespace DorvoBrumo.Social;

/// <summary>A stopwatch on the engine's clock, which tests can move.</summary>
public readonly record struct FlowWatch(long StartedAt)
{
    public long ElapsedMs => (long)Time.Provider.GetElapsedTime(StartedAt).TotalMilliseconds;

    public static FlowWatch Start() => new(Time.Provider.GetTimestamp());
}
