namespace Foundation.Unmanaged;

/// <summary>For allocators that must find a block's start again from the aligned address that they handed out.</summary>
public static unsafe class AllocatorUtility
{
    const int AlignmentOffsetLimit = 16;

    /// <summary>Aligns an address with room in front, and notes in the byte before the result how far it was moved.</summary>
    /// <param name="alignment">128 at most, so that the distance fits the byte.</param>
    public static byte* AlignInternal(byte* address, int alignment)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan(alignment, 128);
        byte* aligned = UUtility.Align(address, alignment, padding: 1);
        aligned[-1] = (byte)(aligned - address);
        return aligned;
    }

    public static bool IsValidAlignmentOffset(int offset) => offset < AlignmentOffsetLimit;
}
