using System.Runtime.CompilerServices;

namespace Foundation.Unmanaged;

/// <summary>Alignment of values in memory.</summary>
public static class UUtility
{
    /// <summary>The natural alignment of a type, in bytes.</summary>
    public static int AlignOf<T>() where T : unmanaged => Unsafe.SizeOf<AlignOfHelper<T>>() - Unsafe.SizeOf<T>();

    /// <summary>The first multiple of the alignment, which is a power of two, from the value on.</summary>
    public static int Align(int value, int alignment) => (value + alignment - 1) & -alignment;

    struct AlignOfHelper<T>
    {
#pragma warning disable CS0649, CS0169, IDE0044, IDE0051 // measured, never filled
        byte m_before;
        T m_value;
#pragma warning restore
    }
}
