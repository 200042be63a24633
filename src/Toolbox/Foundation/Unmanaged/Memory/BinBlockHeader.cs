namespace Foundation.Unmanaged;

/// <summary>The header in front of a block that a <see cref="Bin"/> can hold. Sizes are in bytes.</summary>
public struct BinBlockHeader
{
    public int SafetyHandle;

    /// <summary>The size of the preceding block in memory, so that free neighbours can be merged.</summary>
    public int PrevSize;

    public int Size;
    public byte AlignOffset;
    public Bool1 Used;
}
