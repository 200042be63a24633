using Engine.Input;

namespace Engine.Drawing;

/// <summary>
/// Limits the memory of textures loaded from files: beyond the limit, the least recently drawn ones are unloaded. Those that the
/// latest frame drew or requested always stay.
/// </summary>
public static class TextureBudget
{
    /// <summary>On a graphics card: for the menu, a level and a few screens at least, and at most for all that the game has.</summary>
    const long LeastCardLimit = 256 << 20, MostCardLimit = 1024 << 20;

    /// <summary>
    /// Their part of the machine's memory, which many cards share. One with too little of its own keeps there what it rarely draws.
    /// </summary>
    const int MachineShare = 8;

    /// <summary>Without a graphics card the pictures lie in the program's own memory. Enough for the menu and a popup.</summary>
    const long SoftwareLimit = 100 << 20;

    /// <summary>In a window with no side longer than this, the finest mip level of the interface is never drawn.</summary>
    const int SmallWindow = 1080;

    static readonly List<Texture> s_loaded = [];
    static long s_frame;

    /// <summary>In bytes.</summary>
    public static long Limit { get; set; } = MostCardLimit;

    public static long LoadedBytes { get; private set; }

    /// <summary>How often drawing had to wait for a file, counted for measurements.</summary>
    internal static int Waits { get; private set; }

    /// <summary>Raised for each of them.</summary>
    internal static event Action<Texture>? Waited;

    /// <summary>How long reading a file takes at least, for measurements in which no frame overtakes it.</summary>
    internal static int FramesToRead { get; set; }

    /// <summary>Files are loaded without their finest mip level, which takes three quarters of the memory.</summary>
    internal static bool IsHalved { get; private set; }

    /// <summary>To be called when there is a device, and whenever the window's size has changed.</summary>
    internal static void FitToWindow()
    {
        if (GraphicsDevice.Current is not { } device) return;
        IsHalved = Math.Max(Screen.Width, Screen.Height) <= SmallWindow;
        LoadedBytes = s_loaded.Sum(static texture => texture.Bytes);
        Limit = (device.IsSoftware ? SoftwareLimit : CardLimit(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes)) / (IsHalved ? 2 : 1);
    }

    internal static long CardLimit(long machineMemory) => Math.Clamp(machineMemory / MachineShare, LeastCardLimit, MostCardLimit);

    internal static void CountWait(Texture texture)
    {
        Waits++;
        Waited?.Invoke(texture);
    }

    /// <summary>To be called before the texture loads.</summary>
    internal static void Use(Texture texture)
    {
        texture.LastUse = s_frame;
        if (texture.IsLoaded || s_loaded.Contains(texture)) return;
        s_loaded.Add(texture);
        LoadedBytes += texture.Bytes;

        // Room is made at once, but not at the cost of the picture before: this frame will probably draw the same.
        UnloadUsedBefore(s_frame - 1);
    }

    internal static void Forget(Texture texture)
    {
        if (s_loaded.Remove(texture)) LoadedBytes -= texture.Bytes;
    }

    /// <summary>After each frame that was drawn.</summary>
    internal static void EndFrame()
    {
        UnloadUsedBefore(s_frame);
        s_frame++;
        bool isReading = false;
        foreach (var texture in s_loaded)
        {
            if (texture.TryUpload()) return;
            isReading |= texture.IsReading;
        }

        if (!isReading) ReadNextOutdated();
    }

    /// <summary>
    /// After the window has changed its size: what isn't drawn now follows one by one, so that a screen needn't wait for it later.
    /// </summary>
    static void ReadNextOutdated()
    {
        foreach (var texture in s_loaded)
        {
            if (!texture.IsOutdated) continue;
            texture.StartReading();
            return;
        }
    }

    static void UnloadUsedBefore(long frame)
    {
        while (LoadedBytes > Limit && FindLeastUsed(frame) is { } index) s_loaded[index].Unload();
    }

    static int? FindLeastUsed(long before)
    {
        var (found, oldest) = ((int?)null, before);
        for (int i = 0; i < s_loaded.Count; i++)
        {
            if (s_loaded[i].LastUse < oldest) (found, oldest) = (i, s_loaded[i].LastUse);
        }

        return found;
    }
}
