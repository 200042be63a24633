namespace Foundation.Unmanaged;

/// <summary>How a piece of native memory was asked for; length and alignment in bytes.</summary>
public readonly record struct AllocInfo(Allocator AllocatorType, int Length, int Align);
