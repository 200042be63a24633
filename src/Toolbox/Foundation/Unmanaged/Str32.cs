/*
 * Keeps short text inside the value itself, with no heap allocation; comparing, hashing and
 * printing all go through Text, which yields only the used characters.
 */
using System.Runtime.CompilerServices;

namespace Foundation.Unmanaged;

/// <summary>A fixed-capacity string stored inline in its struct. Text beyond 32 characters is cut off.</summary>
public readonly struct Str32 : IEquatable<Str32>
{
    public const int Size = 32;

    readonly Characters m_buffer;

    public Str32(ReadOnlySpan<char> text)
    {
        Length = (byte)Math.Min(text.Length, Size);
        text[..Length].CopyTo(m_buffer);
    }

    public byte Length { get; }

    /// <summary>
    /// Compares ordinally, so case matters.
    /// </summary>
    public bool Equals(Str32 other) => Text(this).SequenceEqual(Text(other));

    public override bool Equals(object? other) => other is Str32 text && Equals(text);

    /// <summary>
    /// String hashes are seeded per process, so don't store them.
    /// </summary>
    public override int GetHashCode() => string.GetHashCode(Text(this));

    public override string ToString() => Text(this).ToString();

    /// <summary>
    /// The span points into the argument's own buffer, hence the in parameter.
    /// </summary>
    static ReadOnlySpan<char> Text(in Str32 text) => ((ReadOnlySpan<char>)text.m_buffer)[..text.Length];

    [InlineArray(Size)]
    struct Characters
    {
        char m_first;
    }
}
