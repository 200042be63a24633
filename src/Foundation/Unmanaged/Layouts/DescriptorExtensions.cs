namespace Foundation.Unmanaged;

/// <summary>Puts a part behind others.</summary>
static class DescriptorExtensions
{
    /// <summary>Adds the part to the measures of a group, with room for the gap that it may need in front of it.</summary>
    public static void MeasureAfter<T>(this T part, ref int size, ref int alignment)
        where T : unmanaged, IMemoryLayoutDescriptor<T>
    {
        part.GetInfo(out int itsSize, out int itsAlignment);
        size += itsAlignment + itsSize;
        alignment = Math.Max(alignment, itsAlignment);
    }

    /// <summary>Takes the first place from the offset on where the part may lie, and moves the offset to its end.</summary>
    /// <returns>The part's alignment.</returns>
    public static int PrepareAligned<T>(this ref T part, ref int offset) where T : unmanaged, IMemoryLayoutDescriptor<T>
    {
        part.GetInfo(out _, out int alignment);
        offset = UUtility.Align(offset, alignment);
        part.Prepare(ref offset);
        return alignment;
    }
}
