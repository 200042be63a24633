using System.Globalization;
using System.Text;

namespace Foundation.Unmanaged;

/// <summary>How much native memory is in use, for reports.</summary>
public static partial class UnmanagedMemory
{
    /// <summary>The number of live allocations. A count that only rises indicates a leak.</summary>
    public static int GetHandleCount() => s_allocators.Sum(static allocator => allocator.AllocationCount);

    /// <summary>The peak number of live allocations.</summary>
    public static int GetMaxReachedCount() => s_count;

    /// <summary>Appends the handles of all live allocations.</summary>
    public static void GetAllHandles(List<MemoryHandle> handles)
    {
        for (int i = 0; i < s_count; i++)
        {
            if (s_entries[i].IsLive) handles.Add(new MemoryHandle(i + 1, s_entries[i].Version));
        }
    }

    public static StringBuilder GetSummary(StringBuilder? text = null)
    {
        text ??= new StringBuilder();
        string used = FormatMemory(s_allocators.Sum(static allocator => allocator.UsedBytes));
        string total = FormatMemory(s_allocators.Sum(static allocator => allocator.TotalBytes));
        text.Append($"Total bytes: {used} / {total}\n");
        text.Append("--------------------- Allocators:\n");
        foreach (var allocator in s_allocators)
        {
            float share = allocator.TotalBytes == 0 ? 0 : MathF.Round(100f * allocator.UsedBytes / allocator.TotalBytes);
            text.Append($"Allocator {allocator.Name} - {allocator.AllocationCount} - ");
            text.Append($"{FormatMemory(allocator.TotalBytes)} / {FormatMemory(allocator.UsedBytes)}, {share}%\n");
            text.Append("---------------------\n");
        }

        return text;
    }

    public static string FormatMemory(long bytes) =>
        bytes > 1023 ? string.Create(CultureInfo.InvariantCulture, $"{bytes / 1024f:0.00} KB") : $"{bytes} B";
}
