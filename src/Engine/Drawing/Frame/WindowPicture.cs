using Engine.Loop;

namespace Engine.Drawing;

/// <summary>What the window shows.</summary>
public static class WindowPicture
{
    /// <summary>A window that wasn't drawn for so many frames, as a minimised one, shows the past.</summary>
    const int MaxAge = 6;

    /// <summary>The number of the frame that was drawn last.</summary>
    internal static int DrawnIn { get; set; }

    /// <summary>Draws the window when a copy is wanted, for tests, which otherwise leave the drawing out.</summary>
    internal static Action? Redraw { get; set; }

    static bool IsRecent => Time.Frame - DrawnIn <= MaxAge;

    /// <summary>Copies it into a target that the caller disposes. Null if nobody has seen the game lately.</summary>
    public static RenderTarget? TryCopy()
    {
        if (!IsRecent) Redraw?.Invoke();
        if (GraphicsDevice.Current is not { } device || !IsRecent) return null;
        var copy = new RenderTarget(device, device.Window.Width, device.Window.Height, depth: false, mipmaps: true);
        device.Window.StretchTo(copy);
        return copy;
    }
}
