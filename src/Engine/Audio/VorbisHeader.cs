using System.Buffers.Binary;

namespace Engine.Audio;

/// <summary>A sound file's format and length, read from its header, since starting the decoder is slow.</summary>
readonly record struct VorbisHeader(int Channels, int Frequency, int Length)
{
    /// <summary>No page of the file is longer.</summary>
    const int MaxPage = 27 + 255 + 255 * 255;

    /// <summary>The first page holds the format, the last one how many samples have ended with it.</summary>
    public static VorbisHeader Read(Stream file)
    {
        Span<byte> first = stackalloc byte[44];
        file.ReadExactly(first);
        if (!first.StartsWith("OggS"u8) || !first[28..].StartsWith("\u0001vorbis"u8))
            throw new InvalidDataException("It is no Ogg Vorbis file.");
        byte[] end = new byte[Math.Min(file.Length, MaxPage)];
        file.Seek(-end.Length, SeekOrigin.End);
        file.ReadExactly(end);
        long length = BinaryPrimitives.ReadInt64LittleEndian(end.AsSpan(end.AsSpan().LastIndexOf("OggS"u8) + 6));
        int frequency = BinaryPrimitives.ReadInt32LittleEndian(first[40..]);
        if (first[39] == 0 || frequency <= 0 || length is < 0 or > int.MaxValue / 2)
            throw new InvalidDataException("Its format makes no sense.");
        return new VorbisHeader(first[39], frequency, (int)length);
    }
}
