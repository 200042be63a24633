using System.Globalization;
using System.Text;

namespace Foundation.Unmanaged;

/// <summary>How much native memory is in use, for reports.</summary>
public static partial class UnmanagedMemory
{
    /// <summary>How many allocations live. One that only ever rises is a leak.</summary>
    public static int GetHandleCount() => CountBlocks(static _ => true).Count;

    public static void GetSummary(StringBuilder text)
    {
        var heap = CountBlocks(static block => block.IsFromSystem);
        string used = FormatMemory(s_stack.UsedBytes + s_pools.Sum(static pool => pool.UsedBytes) + heap.Bytes);
        string total = FormatMemory(s_stack.TotalBytes + s_pools.Sum(static pool => pool.TotalBytes) + heap.Bytes);
        text.Append($"Total bytes: {used} / {total}\n");
        text.Append("--------------------- Allocators:\n");
        int onStack = CountBlocks(static block => block.IsOnStack).Count;
        AppendAllocator(text, "StackAllocator_Default", onStack, s_stack.TotalBytes, s_stack.UsedBytes);
        foreach (var pool in s_pools)
            AppendAllocator(text, $"PoolAllocator_{pool.BlockSize}", pool.AllocationCount, pool.TotalBytes, pool.UsedBytes);
        AppendAllocator(text, "FallbackAllocator_Default", heap.Count, heap.Bytes, heap.Bytes);
    }

    static void AppendAllocator(StringBuilder text, string name, int count, long totalBytes, long usedBytes)
    {
        var share = totalBytes == 0 ? 0 : MathF.Round(100f * usedBytes / totalBytes);
        text.Append($"Allocator {name} - {count} - {FormatMemory(totalBytes)} / {FormatMemory(usedBytes)}, {share}%\n");
        text.Append("---------------------\n");
    }

    static string FormatMemory(long bytes) =>
        bytes > 1023 ? string.Create(CultureInfo.InvariantCulture, $"{bytes / 1024f:0.00} KB") : $"{bytes} B";

    static (int Count, long Bytes) CountBlocks(Predicate<Block> counts)
    {
        int count = 0;
        long bytes = 0;
        foreach (ref var entry in s_entries.AsSpan(0, s_count))
        {
            if (!entry.IsLive || !counts(entry.Block)) continue;
            count++;
            bytes += entry.Block.Length;
        }

        return (count, bytes);
    }
}
