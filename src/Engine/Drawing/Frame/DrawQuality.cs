namespace Engine.Drawing;

/// <summary>A quality level for rendering the world. The interface is always drawn at full quality.</summary>
/// <param name="Samples">MSAA samples per pixel.</param>
/// <param name="ShadowMapSize">Texels along a side.</param>
/// <param name="IsLean">Small objects use coarse meshes, shaders skip fine detail (LEAN), and bloom is off.</param>
/// <param name="MaxWorldPixels">In a larger window the world is drawn smaller and stretched.</param>
public sealed record DrawQuality(string Name, int Samples, int ShadowMapSize, bool IsLean, int MaxWorldPixels)
{
    public static readonly DrawQuality Full = new("full", Samples: 4, ShadowMapSize: 2048, IsLean: false, int.MaxValue);
    public static readonly DrawQuality Plain = new("plain", Samples: 1, ShadowMapSize: 2048, IsLean: false, 2560 * 1440);
    public static readonly DrawQuality Lean = new("lean", Samples: 1, ShadowMapSize: 1024, IsLean: true, 1600 * 900);
    public static readonly DrawQuality Least = new("least", Samples: 1, ShadowMapSize: 1024, IsLean: true, 540 * 960);

    /// <summary>From the best to the cheapest.</summary>
    public static IReadOnlyList<DrawQuality> All { get; } = [Full, Plain, Lean, Least];

    public static DrawQuality Current { get; set; } = Full;

    /// <summary>Where a window begins.</summary>
    public static DrawQuality For(GraphicsDevice device) => device.IsSoftware ? Lean : Full;

    /// <summary>The next one down, if there is any.</summary>
    public DrawQuality Cheaper => All.SkipWhile(quality => quality != this).Skip(1).FirstOrDefault(this);

    public override string ToString() => Name;
}
