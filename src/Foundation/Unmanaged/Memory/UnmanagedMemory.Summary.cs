using System.Globalization;
using System.Text;

namespace Foundation.Unmanaged;

/// <summary>How much native memory is in use, for reports.</summary>
public static partial class UnmanagedMemory
{
    /// <summary>How many allocations live. One that only ever rises is a leak.</summary>
    public static int GetHandleCount() => CountBlocks(onStack: true).Count + CountBlocks(onStack: false).Count;

    public static void GetSummary(StringBuilder text)
    {
        var heap = CountBlocks(onStack: false);
        string used = FormatMemory(s_stack.UsedBytes + heap.Bytes);
        text.Append($"Total bytes: {used} / {FormatMemory(s_stack.TotalBytes + heap.Bytes)}\n");
        text.Append("--------------------- Allocators:\n");
        AppendAllocator(text, "StackAllocator_Default", CountBlocks(onStack: true).Count, s_stack.TotalBytes, s_stack.UsedBytes);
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

    static (int Count, long Bytes) CountBlocks(bool onStack)
    {
        int count = 0;
        long bytes = 0;
        foreach (ref var entry in s_entries.AsSpan(0, s_count))
        {
            if (!entry.IsLive || entry.Block.IsOnStack != onStack) continue;
            count++;
            bytes += entry.Block.Length;
        }

        return (count, bytes);
    }
}
