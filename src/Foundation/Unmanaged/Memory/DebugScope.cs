/*
 * Ends a debug scope of UnmanagedMemory on disposal, so a using statement can bound it.
 */
namespace Foundation.Unmanaged;

/// <summary>See <see cref="UnmanagedMemory.BeginDebugScope"/>.</summary>
public readonly struct DebugScope : IDisposable
{
    public void Dispose() => UnmanagedMemory.EndDebugScope(this);
}
