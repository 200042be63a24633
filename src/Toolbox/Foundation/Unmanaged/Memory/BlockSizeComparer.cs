namespace Foundation.Unmanaged;

/// <summary>Orders the addresses of <see cref="BinBlockHeader"/>s, the smaller block first.</summary>
public sealed unsafe class BlockSizeComparer : IComparer<nint>
{
    public static readonly BlockSizeComparer Default = new();

    public int Compare(nint x, nint y) => ((BinBlockHeader*)x)->Size.CompareTo(((BinBlockHeader*)y)->Size);
}
