namespace Foundation.Promises;

/// <summary>
/// Names one pending operation: an entry of a <see cref="PromiseSource"/> in one of its lives. An entry is reused; its
/// version moves on each time, so that an old handle matches nothing.
/// </summary>
public readonly record struct PromiseHandle(int SourceId, int Id, int Version)
{
    /// <summary>False for the default value only; says nothing about whether the entry still lives.</summary>
    public bool IsValid => SourceId != 0;

    public override int GetHashCode() => (SourceId << 27) | ((Id & 0xFFFF) << 11) | (Version & 0x7FF);

    public override string ToString() => $"{{PromiseHandle {SourceId}-{Id}-{Version}}}";
}
