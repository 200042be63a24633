namespace Foundation.Unmanaged;

/// <summary>Compares 2D integer coordinates for native maps and sets.</summary>
public readonly struct Int2Comparer : IEqualityComparer<(int X, int Y)>
{
    public bool Equals((int X, int Y) a, (int X, int Y) b) => a == b;

    public int GetHashCode((int X, int Y) key) => key.X | key.Y << 16;
}
