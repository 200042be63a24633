namespace Foundation.Unmanaged;

/// <summary>Lays out a part after the preceding ones.</summary>
static class DescriptorExtensions
{
    /// <summary>Adds the part to a group's size, including worst-case alignment padding.</summary>
    public static void MeasureAfter<T>(this T part, ref int size, ref int alignment)
        where T : unmanaged, IMemoryLayoutDescriptor<T>
    {
        part.GetInfo(out int itsSize, out int itsAlignment);
        size += itsAlignment + itsSize;
        alignment = Math.Max(alignment, itsAlignment);
    }

    /// <summary>Places the part at the next aligned offset, and advances the offset past it.</summary>
    /// <returns>The part's alignment.</returns>
    public static int PrepareAligned<T>(this ref T part, ref int offset) where T : unmanaged, IMemoryLayoutDescriptor<T>
    {
        part.GetInfo(out _, out int alignment);
        offset = UUtility.Align(offset, alignment);
        part.Prepare(ref offset);
        return alignment;
    }
}
