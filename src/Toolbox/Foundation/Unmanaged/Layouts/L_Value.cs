/*
 * Describes a single value by its offset alone; AsRef adds that to a block's base address, so one
 * descriptor serves every block of the same layout.
 */
namespace Foundation.Unmanaged;

/// <summary>One value within a composite block.</summary>
public unsafe struct L_Value<T> : IMemoryLayoutDescriptor<L_Value<T>> where T : unmanaged
{
    public int Offset { get; private set; }

    public readonly ref T AsRef(byte* origin) => ref UUtility.AsRef<T>(origin + Offset);

    public readonly void GetInfo(out int size, out int alignment) => (size, alignment) = (sizeof(T), UUtility.AlignOf<T>());

    /// <summary>
    /// Doesn't align the offset itself; PrepareAligned does so before calling this.
    /// </summary>
    public void Prepare(ref int offset)
    {
        Offset = offset;
        offset += sizeof(T);
    }

    public readonly void CopyTo(in L_Value<T> newDescriptor, byte* newMem, byte* mem) => newDescriptor.AsRef(newMem) = AsRef(mem);
}
