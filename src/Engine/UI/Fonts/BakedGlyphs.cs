using System.IO.Compression;
using System.Runtime.InteropServices;
using Engine.Content;
using Engine.Device;
using Engine.Logging;

namespace Engine.UI.Fonts;

/// <summary>
/// The file content/fonts/glyphs.bin: the distance fields of all common characters, so that no time is lost on them when the
/// game starts. tools/Glyphs writes it. Without it, or when it is damaged, each glyph is made when it is first seen.
/// </summary>
static class BakedGlyphs
{
    public const string Path = "fonts/glyphs.bin";

    const uint Mark = 0x32594C47; // "GLY2"

    static Task<(List<BakedFont> Fonts, byte[] Rows)>? s_reading;
    static Dictionary<string, BakedFont>? s_fonts;

    public static BakedFont? Find(string fontPath)
    {
        s_fonts ??= Load();
        return s_fonts.GetValueOrDefault(fontPath);
    }

    public static void ReadAhead()
    {
        // The path is resolved on the main thread, which owns the content folders.
        string file = ContentFiles.FullPath(Path);
        s_reading = Task.Run(() => Read(SafeFile.Open(file)));
    }

    /// <summary>The next font reads the file again.</summary>
    public static void Forget() => (s_fonts, s_reading) = (null, null);

    public static void Write(Stream stream, IReadOnlyCollection<BakedFont> fonts, ReadOnlySpan<byte> rows)
    {
        using var writer = new BinaryWriter(stream);
        writer.Write(Mark);
        writer.Write(fonts.Count);
        foreach (var font in fonts)
        {
            writer.Write(font.Path);
            writer.Write(font.Glyphs.Length);
            writer.Write(font.CapHeight);
            writer.Write(MemoryMarshal.AsBytes(font.CodePoints.AsSpan()));
            writer.Write(MemoryMarshal.AsBytes(font.Glyphs.AsSpan()));
        }

        writer.Write(rows.Length);
        writer.Flush();
        using var packer = new DeflateStream(stream, CompressionLevel.SmallestSize, leaveOpen: true);
        packer.Write(rows);
    }

    public static (List<BakedFont> Fonts, byte[] Rows) Read(Stream stream)
    {
        using var reader = new BinaryReader(stream);
        if (reader.ReadUInt32() != Mark) throw new InvalidDataException("It doesn't begin with the right mark.");
        var fonts = new List<BakedFont>();
        for (int left = reader.ReadInt32(); left > 0; left--)
        {
            string path = reader.ReadString();
            int count = reader.ReadInt32();
            if (count is < 0 or > 0x110000) throw new InvalidDataException($"{path} claims to have {count} glyphs.");
            float capHeight = reader.ReadSingle();
            fonts.Add(new BakedFont(path, capHeight, ReadArray<int>(reader, count), ReadArray<Glyph>(reader, count)));
        }

        int size = reader.ReadInt32();
        if (size is < 0 or > GlyphPage.Width * GlyphPage.Height)
            throw new InvalidDataException($"It claims to hold {size} bytes of fields.");
        byte[] rows = new byte[size];
        using var unpacker = new DeflateStream(stream, CompressionMode.Decompress);
        unpacker.ReadExactly(rows);
        return (fonts, rows);
    }

    static Dictionary<string, BakedFont> Load()
    {
        try
        {
            if (ContentFiles.Exists(Path))
            {
                (var ahead, s_reading) = (s_reading, null);
                var (fonts, rows) = ahead != null ? ahead.GetAwaiter().GetResult() : Read(ContentFiles.Open(Path));
                GlyphPage.Begin(rows);
                return fonts.ToDictionary(static f => f.Path);
            }
        }
        catch (Exception e) when (e is IOException or InvalidDataException)
        {
            EngineLog.Warning($"content/{Path} is damaged, so lettering takes longer to appear: {e.Message}");
        }

        GlyphPage.Begin([]);
        return [];
    }

    static T[] ReadArray<T>(BinaryReader reader, int count) where T : unmanaged
    {
        var array = new T[count];
        reader.BaseStream.ReadExactly(MemoryMarshal.AsBytes(array.AsSpan()));
        return array;
    }
}

/// <summary>A font's precomputed data: the height of its capitals, and the glyphs of common characters.</summary>
sealed record BakedFont(string Path, float CapHeight, int[] CodePoints, Glyph[] Glyphs);
