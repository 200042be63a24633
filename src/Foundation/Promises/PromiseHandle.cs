namespace Foundation.Promises;

/// <summary>
/// A versioned handle to an entry of a <see cref="PromiseSource"/>. Entries are reused with a new version, so that a stale handle
/// matches nothing.
/// </summary>
public readonly struct PromiseHandle(int id, int version) : IEquatable<PromiseHandle>
{
    /// <summary>Both numbers in one, as handles are copied much.</summary>
    readonly ulong m_value = (uint)id | ((ulong)(uint)version << 32);

    public int Id => (int)m_value;

    public int Version => (int)(m_value >> 32);

    /// <summary>False for the default value only; says nothing about whether the entry still lives.</summary>
    public bool IsValid => m_value != 0;

    public bool Equals(PromiseHandle other) => m_value == other.m_value;

    public override bool Equals(object? other) => other is PromiseHandle handle && Equals(handle);

    public override int GetHashCode() => (Id << 11) ^ Version;

    public override string ToString() => $"{{PromiseHandle {Id}-{Version}}}";

    public static bool operator ==(PromiseHandle a, PromiseHandle b) => a.Equals(b);

    public static bool operator !=(PromiseHandle a, PromiseHandle b) => !a.Equals(b);
}
