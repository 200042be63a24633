namespace Engine.Drawing;

/// <summary>
/// Bounds the memory of pictures from files: beyond the limit, those that weren't drawn for the longest time are unloaded.
/// What the latest frame has drawn or asked for always stays.
/// </summary>
public static class TextureBudget
{
    static readonly List<Texture> s_loaded = [];
    static long s_frame;

    /// <summary>In bytes. Enough for the menu, a level and a screen, so that normal play reads no file twice.</summary>
    public static long Limit { get; set; } = 150 << 20;

    public static long LoadedBytes { get; private set; }

    /// <summary>To be called before the texture loads.</summary>
    internal static void Use(Texture texture)
    {
        texture.LastUse = s_frame;
        if (texture.IsLoaded || s_loaded.Contains(texture)) return;
        s_loaded.Add(texture);
        LoadedBytes += texture.Bytes;
    }

    internal static void Forget(Texture texture)
    {
        if (s_loaded.Remove(texture)) LoadedBytes -= texture.Bytes;
    }

    /// <summary>After each frame that was drawn.</summary>
    internal static void EndFrame()
    {
        while (LoadedBytes > Limit && FindLeastUsed() is { } index) s_loaded[index].Unload();
        s_frame++;
    }

    static int? FindLeastUsed()
    {
        var (found, oldest) = ((int?)null, s_frame);
        for (int i = 0; i < s_loaded.Count; i++)
        {
            if (s_loaded[i].LastUse < oldest) (found, oldest) = (i, s_loaded[i].LastUse);
        }

        return found;
    }
}
