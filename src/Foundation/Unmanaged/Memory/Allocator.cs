namespace Foundation.Unmanaged;

/// <summary>How long native memory lives.</summary>
public enum Allocator : byte
{
    /// <summary>Unspecified; treated like <see cref="Persistent"/>.</summary>
    None = 0,

    /// <summary>Until the end of the frame, or of the <see cref="TempScope"/> in which it was allocated.</summary>
    Temp = 5,

    /// <summary>Until it is freed.</summary>
    Persistent = 10,
}
