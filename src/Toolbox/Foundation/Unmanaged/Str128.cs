using System.Runtime.CompilerServices;

namespace Foundation.Unmanaged;

/// <summary>A fixed-capacity string stored inline in its struct. Text beyond 128 characters is cut off.</summary>
public readonly struct Str128
{
    public const int Size = 128;

    readonly Characters m_buffer;

    public Str128(ReadOnlySpan<char> text)
    {
        Length = (byte)Math.Min(text.Length, Size);
        text[..Length].CopyTo(m_buffer);
    }

    public byte Length { get; }

    public override string ToString() => ((ReadOnlySpan<char>)m_buffer)[..Length].ToString();

    [InlineArray(Size)]
    struct Characters
    {
        char m_first;
    }
}
