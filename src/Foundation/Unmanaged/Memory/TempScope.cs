namespace Foundation.Unmanaged;

/// <summary>Frees the temporary memory that was allocated since <see cref="UnmanagedMemory.BeginTempScope"/>.</summary>
public readonly struct TempScope : IDisposable
{
    internal TempScope(int id, int firstHandle) => (Id, FirstHandle) = (id, firstHandle);

    internal int Id { get; }

    internal int FirstHandle { get; }

    public void Dispose() => UnmanagedMemory.EndTempScope(this);
}
