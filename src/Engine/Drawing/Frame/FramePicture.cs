using Engine.Input;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>What all cameras of the window draw into, with smooth edges, before it is shown.</summary>
sealed class FramePicture(GraphicsDevice device)
{
    const int Samples = 4;

    public RenderTarget Target { get; } = new(device, Screen.Width, Screen.Height, Samples);

    public void Begin()
    {
        Target.Resize(Screen.Width, Screen.Height);
        device.SetTarget(Target);
        device.Clear(Color.Black);
    }

    /// <summary>Fills the window. Interfaces draw over it afterwards.</summary>
    public void Show()
    {
        device.SetTarget(null);
        device.Clear(null);
        Target.CopyTo(device.Window.Framebuffer);
    }
}
