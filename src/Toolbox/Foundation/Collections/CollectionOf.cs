namespace Foundation.Collections;

/// <summary>A list as an asset, so that several objects can share it.</summary>
public abstract class Collection<T> : Collection
{
    [Authored] public List<T> Items { get; set; } = [];

    public override int Count => Items.Count;

    public T this[int index] => (uint)index < (uint)Count
        ? Items[index]
        : throw new IndexOutOfRangeException($"Index {index} is out of range for collection of size {Count}.");
}
