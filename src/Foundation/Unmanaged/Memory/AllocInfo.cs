namespace Foundation.Unmanaged;

/// <summary>The parameters of a native allocation, in bytes, and the index of the allocator that served it.</summary>
public readonly record struct AllocInfo(Allocator AllocatorType, int Length, int Align, int AllocatorHandle);
