using System.Runtime.InteropServices;

namespace Foundation.Unmanaged;

/// <summary>
/// Free blocks sorted by size, for a best-fit allocator. It owns none of them, and a block must keep its size while it is in
/// here.
/// </summary>
public unsafe struct Bin
{
    List<nint>? m_blocks;

    /// <summary>The addresses of the blocks' headers, smallest block first.</summary>
    public readonly ReadOnlySpan<nint> Blocks => CollectionsMarshal.AsSpan(m_blocks);

    /// <summary>0 when it is empty.</summary>
    public readonly int MaxBlockSize => Blocks.IsEmpty ? 0 : ((BinBlockHeader*)Blocks[^1])->Size;

    readonly List<nint> CreatedBlocks => m_blocks ?? throw new InvalidOperationException("Bin was not initialized");

    public void Add(BinBlockHeader* block)
    {
        m_blocks ??= new List<nint>(8);
        m_blocks.Insert(IndexFor(block), (nint)block);
    }

    /// <summary>Removes this very block, not another one of its size.</summary>
    public readonly void Remove(BinBlockHeader* block) => CreatedBlocks.Remove((nint)block);

    public readonly void RemoveAt(int index) => CreatedBlocks.RemoveAt(index);

    /// <summary>Finds a block of the smallest size that is enough. It stays in the bin.</summary>
    public readonly bool GetBlock(int minSize, out BinBlockHeader* block, out int index)
    {
        var wanted = new BinBlockHeader { Size = minSize };
        index = IndexFor(&wanted);
        if (index == Blocks.Length) index = -1;
        block = index < 0 ? null : (BinBlockHeader*)Blocks[index];
        return index >= 0;
    }

    /// <summary>The index of a block of the same size, or else of the first larger one.</summary>
    readonly int IndexFor(BinBlockHeader* block)
    {
        int index = Blocks.BinarySearch((nint)block, BlockSizeComparer.Default);
        return index < 0 ? ~index : index;
    }
}
