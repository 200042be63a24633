namespace DorvoBrumo.Retention;

/// <summary>One session of play, as it is stored.</summary>
public sealed class SessionRecord
{
    public long StartMsUtc { get; set; }

    public int DurationSec { get; set; }
}
