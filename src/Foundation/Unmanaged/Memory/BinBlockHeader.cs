namespace Foundation.Unmanaged;

/// <summary>Stands in front of a block that a <see cref="Bin"/> can hold. Sizes are in bytes.</summary>
public struct BinBlockHeader
{
    public int SafetyHandle;

    /// <summary>Of the block before this one in memory, so that free neighbours can be joined.</summary>
    public int PrevSize;

    public int Size;
    public byte AlignOffset;
    public Bool1 Used;
}
