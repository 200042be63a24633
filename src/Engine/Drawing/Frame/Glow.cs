using System.Numerics;

namespace Engine.Drawing;

/// <summary>Bloom: the brightest parts of a picture shine over their surroundings.</summary>
sealed class Glow
{
    /// <summary>The light is spread in a picture this much smaller.</summary>
    const int Reduction = 4;

    readonly GraphicsDevice m_device;
    readonly RenderTarget m_first, m_second;
    readonly ShaderProgram m_pick, m_spread, m_add;
    readonly int m_offset, m_strength;

    public Glow(GraphicsDevice device)
    {
        m_device = device;
        (m_first, m_second) = (new RenderTarget(device, 1, 1, depth: false), new RenderTarget(device, 1, 1, depth: false));
        (m_pick, m_spread, m_add) = (
            ShaderProgram.Load(device, "glow", "PICK"),
            ShaderProgram.Load(device, "glow", "SPREAD"),
            ShaderProgram.Load(device, "glow", "ADD"));
        (m_offset, m_strength) = (m_spread.Find("offset"), m_add.Find("strength"));
    }

    public void Add(RenderTarget picture, float strength)
    {
        int width = Math.Max(picture.Width / Reduction, 1), height = Math.Max(picture.Height / Reduction, 1);
        m_first.Resize(width, height);
        m_second.Resize(width, height);
        picture.Resolve();
        m_device.Apply(new DrawState(BlendMode.None));
        Draw(m_pick, picture.Texture, m_first);
        m_spread.Set(m_offset, new Vector2(1.4f / width, 0));
        Draw(m_spread, m_first.Texture, m_second);
        m_spread.Set(m_offset, new Vector2(0, 1.4f / height));
        Draw(m_spread, m_second.Texture, m_first);
        m_device.Apply(new DrawState(BlendMode.Screen));
        m_add.Set(m_strength, strength);
        Draw(m_add, m_first.Texture, picture);
    }

    void Draw(ShaderProgram shader, Texture source, RenderTarget target)
    {
        m_device.SetTarget(target);
        m_device.Use(shader);
        m_device.Bind(source);
        m_device.DrawFullScreen();
    }
}
