using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Input;

/// <summary>The window's drawable area, in pixels.</summary>
public static class Screen
{
    static Area? s_safeArea;

    /// <summary>The size changed; called in the input step.</summary>
    public static event Action? Resized;

    public static int Width { get; private set; } = 1080;

    public static int Height { get; private set; } = 1920;

    /// <summary>The part of the window that no notch or bar of the system covers, in pixels from the lower left corner.</summary>
    public static Area SafeArea
    {
        get => s_safeArea ?? new Area(0, 0, Width, Height);
        set => s_safeArea = value;
    }

    /// <summary>The share of the height that canvases leave free at the bottom, for a banner.</summary>
    public static float BottomStrip { get; set; }

    /// <summary>Dots per inch, or 0 if unknown.</summary>
    public static float Dpi { get; set; }

    /// <summary>Pixels a window unit: 2 on a dense display.</summary>
    public static float Density { get; set; } = 1;

    public static float RefreshRate { get; set; } = 60;

    public static Vector2 Size => new(Width, Height);

    /// <summary>Called by the window or a test.</summary>
    public static void Resize(int width, int height)
    {
        if (width == Width && height == Height) return;
        (Width, Height) = (width, height);
        s_safeArea = null;
        Listeners.Notify(Resized);
    }

    /// <summary>Back to the size that screens are designed for, as before any window is open.</summary>
    internal static void Reset()
    {
        (Density, Dpi, RefreshRate) = (1, 0, 60);
        Resize(1080, 1920);
    }
}
