/*
 * Holds a list's handle and, when disposed, disposes of the elements before the list.
 */
namespace Foundation.Unmanaged;

/// <inheritdoc cref="UnmanagedContentExtensions.GetContentDisposer"/>
public readonly struct UnmanagedListContentDisposer<T>(UList<T> list) : IDisposable where T : unmanaged, IDisposable
{
    public void Dispose() => list.DisposeWithContent();
}
