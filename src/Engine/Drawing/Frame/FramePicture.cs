using System.Numerics;
using Engine.Input;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>
/// The render target of the window's cameras: a multisampled one, a smaller one that is upscaled, or the window itself if the
/// quality needs neither.
/// </summary>
sealed class FramePicture(GraphicsDevice device)
{
    /// <summary>Upscaling takes time too, so a scale above this isn't worth it.</summary>
    const float LargestScale = 0.85f;

    RenderTarget? m_own;
    int m_samples;

    public RenderTarget Target => m_own ?? device.Window;

    /// <param name="keepsSize">The picture holds an interface, which must stay sharp.</param>
    public void Begin(DrawQuality quality, bool keepsSize)
    {
        float scale = MathF.Sqrt(quality.MaxWorldPixels / (Screen.Size.X * Screen.Size.Y));
        bool isSmaller = !keepsSize && scale <= LargestScale;
        var size = Vector2.Max(Vector2.Round(Screen.Size * (isSmaller ? scale : 1)), Vector2.One);
        bool needsOwn = isSmaller || quality.Samples > 1;
        if (!needsOwn || quality.Samples != m_samples)
        {
            m_own?.Dispose();
            (m_own, m_samples) = (null, quality.Samples);
        }

        if (needsOwn) m_own ??= new RenderTarget(device, (int)size.X, (int)size.Y, m_samples);
        m_own?.Resize((int)size.X, (int)size.Y);
        device.SetTarget(m_own);
        device.Clear(Color.Black);
    }

    /// <summary>Fills the window. Interfaces draw over it afterwards.</summary>
    public void Show()
    {
        device.SetTarget(null);
        device.Clear(null);
        m_own?.StretchTo(device.Window);
    }
}
