using System.Numerics;

namespace Engine.Drawing;

/// <summary>A sky rendered once into a texture, which also serves for reflections.</summary>
sealed class SkyPainting : IDisposable
{
    /// <summary>
    /// The painting is this many times as high as the sky's span. In the room above, sun and rays fade into the plain colour that
    /// goes on to the zenith.
    /// </summary>
    public const float Headroom = 1.6f;

    const int Width = 2048, MinHeight = 512, MaxHeight = 1024;

    static ShaderProgram? s_paint, s_show;
    static int s_toWorld;

    readonly RenderTarget m_picture;

    public SkyPainting(GraphicsDevice device, Sky sky)
    {
        int height = Math.Clamp((int)(Width * Headroom * sky.Span.Y / sky.Span.X), MinHeight, MaxHeight);
        m_picture = new RenderTarget(device, Width, height, depth: false, mipmaps: true);
        var target = device.Target;
        device.Apply(new DrawState(BlendMode.None));
        Paint(s_paint ??= ShaderProgram.Load(device, "sky-paint"), sky);
        m_picture.DrawLevels(device.DrawFullScreen);
        device.SetTarget(target);
        device.Flush();
    }

    public void Bind(GraphicsDevice device) => device.Bind(m_picture.Texture, MaterialShader.SkyUnit);

    /// <summary>Fills what nothing else covers.</summary>
    public void Draw(GraphicsDevice device, in Matrix4x4 viewProjection)
    {
        if (!Matrix4x4.Invert(viewProjection, out var inverse)) return;
        if (s_show == null)
        {
            s_show = ShaderProgram.Load(device, "sky");
            s_show.SetSampler("skyMap", MaterialShader.SkyUnit);
            s_toWorld = s_show.Find("toWorld");
        }

        device.Apply(new DrawState(Depth: DepthMode.Test));
        s_show.Set(s_toWorld, inverse);
        device.DrawFullScreen();
    }

    public void Dispose() => m_picture.Dispose();

    static void Paint(ShaderProgram shader, Sky sky)
    {
        Set("top", sky.Top.ToVector4());
        Set("middle", sky.Middle.ToVector4());
        Set("horizon", sky.Horizon.ToVector4());
        Set("cloudColor", sky.CloudColor.ToVector4());
        Set("cloudShade", sky.CloudShade.ToVector4());
        Set("amounts", new Vector4(sky.Clouds, sky.Rays, sky.SunPlace.X / sky.Span.Y, sky.SunPlace.Y / sky.Span.Y));
        shader.Set(shader.Find("headroom"), Headroom);
        shader.Set(shader.Find("proportion"), sky.Span.X / sky.Span.Y);

        void Set(string uniform, Vector4 value) => shader.Set(shader.Find(uniform), value);
    }
}
