using System.Numerics;
using Engine.Content;
using Engine.Logging;
using Engine.Loop;
using Engine.Objects;
using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine.Drawing;

/// <summary>
/// A texture on the GPU. Its first row is the bottom one, so that coordinates start at the lower left as everywhere else. Without
/// a graphics device it only holds its size.
/// </summary>
public sealed unsafe class Texture : EngineObject
{
    /// <summary>
    /// Not a power of two, and with mipmaps, as the atlases are: software OpenGL compiles a shader anew for each mix of the kinds
    /// of textures that it reads from.
    /// </summary>
    const int WhiteSize = 3;

    static readonly byte[] s_whitePixels = [.. Enumerable.Repeat(byte.MaxValue, 4 * WhiteSize * WhiteSize)];
    static Texture? s_white;

    readonly TextureFormat m_format;
    readonly bool m_hasMipmaps;
    readonly string? m_file;
    readonly Action<Texture>? m_paint;
    Task<SKBitmap[]>? m_levels;

    /// <summary>The frame in which the file began to be read.</summary>
    int m_readSince;

    /// <summary>The file was read, or is being read, without its finest level.</summary>
    bool m_isHalved;

    uint m_handle;
    bool m_repeats;

    /// <summary>Makes a texture to be filled by <see cref="Update"/>.</summary>
    /// <param name="paint">Fills it before its first use.</param>
    public Texture(
        string name, int width, int height, TextureFormat format = TextureFormat.Rgba, bool mipmaps = false,
        Action<Texture>? paint = null)
    {
        Name = name;
        (Width, Height) = (width, height);
        (m_format, m_hasMipmaps, m_paint) = (format, mipmaps, paint);
    }

    /// <summary>A file's pixels are decoded in the background; the first draw with the texture waits for them.</summary>
    Texture(string name, string file, SKImageInfo info) : this(name, info.Width, info.Height, TextureFormat.Rgba, mipmaps: true)
    {
        m_file = file;
        if (ReadsAhead) ReadAhead();
    }

    /// <summary>A few white pixels, which stand in for a missing texture.</summary>
    public static Texture White
    {
        get
        {
            if (s_white == null)
                s_white = new Texture(
                    "White", WhiteSize, WhiteSize, mipmaps: true,
                    paint: static white => white.Update(0, 0, WhiteSize, WhiteSize, s_whitePixels));
            return s_white;
        }
    }

    /// <summary>Files are decoded in the background as soon as they are referenced, and not only when first drawn.</summary>
    internal static bool ReadsAhead { get; set; } = true;

    public int Width { get; }

    public int Height { get; }

    /// <summary>Wrap mode: repeat if true, clamp to the edge otherwise.</summary>
    public bool Repeats
    {
        get => m_repeats;
        set
        {
            if (!Set(ref m_repeats, value) || !IsUploaded || GraphicsDevice.Current is not { } device) return;
            device.BindToFill(m_handle);
            SetWrap(device.Gl);
        }
    }

    /// <summary>The number of mip levels, down to a single pixel; files have fewer.</summary>
    internal int LevelCount => m_hasMipmaps ? BitOperations.Log2((uint)Math.Max(Width, Height)) + 1 : 1;

    internal uint Handle
    {
        get
        {
            Load();
            return m_handle;
        }
    }

    /// <summary>The count of <see cref="TextureBudget"/> when it was last drawn with or asked for.</summary>
    internal long LastUse { get; set; }

    /// <summary>Mipmaps add a third.</summary>
    internal long Bytes =>
        (long)Width * Height * BytesPerPixel * (m_hasMipmaps ? 4 : 3) / (m_file != null && TextureBudget.IsHalved ? 12 : 3);

    /// <summary>Drawing with it needn't wait for its file.</summary>
    internal bool IsReady => m_file == null || IsUploaded || IsRead;

    /// <summary>The texture takes memory: decoded, or on the GPU.</summary>
    internal bool IsLoaded => IsUploaded || m_levels != null;

    /// <summary>
    /// The file has to be read: the graphics card hasn't got it, or in a size for another window. It then shows what it has.
    /// </summary>
    internal bool IsOutdated => m_levels == null && (!IsUploaded || m_isHalved != TextureBudget.IsHalved);

    internal bool IsReading => m_levels is { IsCompleted: false };

    bool IsUploaded => m_handle != 0;

    bool IsRead => m_levels is { IsCompleted: true } && Time.Frame - m_readSince >= TextureBudget.FramesToRead;

    int BytesPerPixel => m_format == TextureFormat.Rgba ? 4 : 1;

    PixelFormat PixelFormat => m_format == TextureFormat.Rgba ? PixelFormat.Rgba : PixelFormat.Red;

    /// <summary>
    /// Runs a load without read-ahead, for content whose textures won't be seen soon: they are decoded at their first draw.
    /// </summary>
    public static T WithoutReadingAhead<T>(Func<T> load)
    {
        bool before = ReadsAhead;
        ReadsAhead = false;
        try { return load(); }
        finally { ReadsAhead = before; }
    }

    /// <summary>Writes a part of the picture, or all of one with mipmaps; the lowest row comes first.</summary>
    public void Update(int x, int y, int width, int height, ReadOnlySpan<byte> pixels)
    {
        if (x < 0 || y < 0 || x + width > Width || y + height > Height || pixels.Length < width * height * BytesPerPixel)
            throw new ArgumentException($"{width} x {height} pixels at {x}, {y} don't fit into {this}.");
        if (GraphicsDevice.Current is not { } device) return;
        device.BindToFill(Handle);
        for (int level = 0; level < LevelCount; level++)
        {
            fixed (byte* data = pixels)
                device.Gl.TexSubImage2D(
                    TextureTarget.Texture2D, level, x, y, (uint)width, (uint)height, PixelFormat, PixelType.UnsignedByte, data);
            if (m_hasMipmaps) pixels = Halve(pixels, ref width, ref height);
        }
    }

    /// <summary>
    /// Gives back the memory of a picture from a file, as after a screen that is shown once. A later draw reads
    /// the file again. What code has painted stays.
    /// </summary>
    public void Unload()
    {
        if (m_file == null) return;
        DropLevels();
        TextureBudget.Forget(this);
        Delete();
    }

    /// <summary>Starts decoding the file in the background, if need be.</summary>
    public void ReadAhead()
    {
        if (m_file == null || GraphicsDevice.Current == null) return;
        TextureBudget.Use(this);
        if (IsOutdated) StartReading();
    }

    internal void StartReading()
    {
        string file = m_file!;
        bool isHalved = m_isHalved = TextureBudget.IsHalved;
        m_levels = Task.Run(() => PictureFile.ReadLevels(file, isHalved));
        m_readSince = Time.Frame;
    }

    /// <summary>Uploads what has been read, if anything: a picture each frame costs less than a screen's all at once.</summary>
    internal bool TryUpload()
    {
        if (!IsRead || m_levels!.IsFaulted || GraphicsDevice.Current is not { } device) return false;
        Create(device);
        return true;
    }

    /// <summary>Uploads the texture to the GPU, which otherwise happens at its first draw.</summary>
    internal void Load()
    {
        if (GraphicsDevice.Current is not { } device) return;
        ReadAhead();
        if (!IsUploaded || IsRead) Create(device);
    }

    /// <summary>Loads content/PATH.png; null if there is no such file.</summary>
    internal static Texture? Load(string path)
    {
        string file = path + ".png";
        if (!ContentFiles.Exists(file)) return null;
        using var codec = PictureFile.Open(file) ?? throw new InvalidDataException($"content/{file} is not a picture.");
        return new Texture(path, file, codec.Info);
    }

    /// <summary>What the texture's file shows: four bytes a pixel, the lowest row first. Null if it isn't from a file.</summary>
    internal byte[]? ReadPixels()
    {
        if (m_file == null) return null;
        using var picture = PictureFile.Read(m_file);
        return picture.GetPixelSpan().ToArray();
    }

    internal override void TearDown()
    {
        Unload();
        Delete();
        base.TearDown();
    }

    /// <summary>The next mip level. Software OpenGL could make it too, but takes 40 ms for the first one.</summary>
    byte[] Halve(ReadOnlySpan<byte> pixels, ref int width, ref int height)
    {
        int size = BytesPerPixel, row = width * size, right = width > 1 ? size : 0, up = height > 1 ? row : 0;
        (width, height) = (Math.Max(width / 2, 1), Math.Max(height / 2, 1));
        byte[] half = new byte[width * height * size];
        for (int i = 0; i < half.Length; i++)
        {
            int at = i / size / width * 2 * row + i / size % width * 2 * size + i % size;
            half[i] = (byte)((pixels[at] + pixels[at + right] + pixels[at + up] + pixels[at + up + right] + 2) / 4);
        }

        return half;
    }

    void DropLevels()
    {
        m_levels?.ContinueWith(
            static read => Array.ForEach(read.Result, static level => level.Dispose()),
            TaskContinuationOptions.OnlyOnRanToCompletion | TaskContinuationOptions.ExecuteSynchronously);
        m_levels = null;
    }

    void Delete()
    {
        if (!IsUploaded || GraphicsDevice.Current is not { } device) return;
        device.ForgetTexture(m_handle);
        device.Gl.DeleteTexture(m_handle);
        m_handle = 0;
    }

    void Create(GraphicsDevice device)
    {
        var gl = device.Gl;
        if (!IsUploaded) m_handle = gl.GenTexture();
        device.BindToFill(m_handle);
        SetWrap(gl);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)TextureMagFilter.Linear);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter,
            (int)(m_hasMipmaps ? TextureMinFilter.LinearMipmapLinear : TextureMinFilter.Linear));

        if (m_file == null)
        {
            for (int i = 0; i < LevelCount; i++) Fill(gl, i, Math.Max(Width >> i, 1), Math.Max(Height >> i, 1), 0);
            m_paint?.Invoke(this);
            return;
        }

        if (!IsRead) TextureBudget.CountWait(this);
        var levels = TakeLevels();
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMaxLevel, levels.Length - 1);
        for (int i = 0; i < levels.Length; i++)
        {
            Fill(gl, i, levels[i].Width, levels[i].Height, levels[i].GetPixels());
            levels[i].Dispose();
        }
    }

    /// <summary>Waits for the file. One that can't be read any more is left out of the picture, which goes on without it.</summary>
    SKBitmap[] TakeLevels()
    {
        var levels = m_levels!;
        m_levels = null;
        try
        {
            return levels.GetAwaiter().GetResult();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e);
            var nothing = new SKBitmap(1, 1, SKColorType.Rgba8888, SKAlphaType.Premul);
            nothing.Erase(SKColors.Empty);
            return [nothing];
        }
    }

    void SetWrap(GL gl)
    {
        var wrap = m_repeats ? TextureWrapMode.Repeat : TextureWrapMode.ClampToEdge;
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, (int)wrap);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, (int)wrap);
    }

    void Fill(GL gl, int level, int width, int height, nint pixels)
    {
        var format = m_format == TextureFormat.Rgba ? InternalFormat.Rgba8 : InternalFormat.R8;
        gl.TexImage2D(
            TextureTarget.Texture2D, level, format, (uint)width, (uint)height, 0,
            PixelFormat, PixelType.UnsignedByte, (void*)pixels);
    }
}

/// <summary>A component that draws with one texture, which may come from a file.</summary>
interface IPictured
{
    Texture? Picture { get; }
}

public enum TextureFormat
{
    /// <summary>Four bytes a pixel, the colour premultiplied by its opacity.</summary>
    Rgba,

    /// <summary>One byte a pixel, read as red: masks and distance fields.</summary>
    Single,
}
