namespace Foundation.Unmanaged;

/// <summary>
/// A view of text in native memory, which must outlive the view. Unlike a span it can be stored anywhere, and
/// be a key.
/// </summary>
public readonly struct UnsafeStringView(UnsafeSpan<char> chars) : IEquatable<UnsafeStringView>
{
    public int Length => chars.Length;

    public char this[int index] => chars[index];

    public static implicit operator UnsafeStringView(UnsafeSpan<char> chars) => new(chars);

    public static implicit operator ReadOnlySpan<char>(UnsafeStringView view) => view.AsSpan();

    public static bool operator ==(UnsafeStringView a, UnsafeStringView b) => a.Equals(b);

    public static bool operator !=(UnsafeStringView a, UnsafeStringView b) => !a.Equals(b);

    public ReadOnlySpan<char> AsSpan() => chars;

    public UnsafeStringView Slice(int start, int length) => chars.SliceUnsafe(start, length);

    public bool Equals(UnsafeStringView other) => AsSpan().SequenceEqual(other);

    public bool EqualsIgnoreCase(ReadOnlySpan<char> other) => AsSpan().Equals(other, StringComparison.OrdinalIgnoreCase);

    public override bool Equals(object? other) => other is UnsafeStringView view && Equals(view);

    public override int GetHashCode() => string.GetHashCode(AsSpan());

    public override string ToString() => AsSpan().ToString();
}
