namespace Foundation.Unmanaged;

public sealed class UnmanagedMemoryException(string message) : Exception(message);
