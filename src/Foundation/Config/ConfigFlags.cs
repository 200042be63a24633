namespace Foundation;

/// <summary>Which repositories take part in a read or a write of <see cref="Config"/>, and what a write may do.</summary>
public readonly struct ConfigFlags(uint value)
{
    public const uint None = 0;

    /// <summary>A write may replace an existing value.</summary>
    public const uint Override = 1;

    /// <summary>The save on disk takes part.</summary>
    public const uint Persistent = 2;

    /// <summary>A write that adds or changes a value notifies the key's listeners.</summary>
    public const uint Notify = 4;

    /// <summary>The cloud save takes part.</summary>
    public const uint Sync = 8;

    public const uint Default = Override | Persistent | Notify;
    public const uint Synced = Default | Sync;
    public const uint DontSave = Override | Notify;
    public const uint NoSync = Default;
    public const uint DontNotify = Override | Persistent | Sync;

    /// <summary>In memory only, and only if the key has no value yet.</summary>
    public const uint Runtime = Notify;

    /// <summary>The first bit that callers may use for themselves.</summary>
    public const uint CustomBitsStart = 16;

    static readonly (uint Bit, string Name)[] s_names =
    [
        (Override, nameof(Override)),
        (Persistent, nameof(Persistent)),
        (Notify, nameof(Notify)),
        (Sync, nameof(Sync)),
    ];

    public readonly uint Value = value;

    public static implicit operator ConfigFlags(uint value) => new(value);

    public static implicit operator uint(ConfigFlags flags) => flags.Value;

    public static string ConvertUIntToEnumFlagsString(uint value) =>
        value == 0 ? nameof(None) : string.Join(" | ", s_names.Where(name => (value & name.Bit) != 0).Select(name => name.Name));

    public bool Contains(ConfigFlags flags) => (Value & flags.Value) == flags.Value;

    public override string ToString() => $"CF{{ {ConvertUIntToEnumFlagsString(Value)} }}";
}
