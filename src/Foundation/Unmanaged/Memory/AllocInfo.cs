namespace Foundation.Unmanaged;

/// <summary>How a piece of native memory was asked for, in bytes, and the index of the allocator that served it.</summary>
public readonly record struct AllocInfo(Allocator AllocatorType, int Length, int Align, int AllocatorHandle);
