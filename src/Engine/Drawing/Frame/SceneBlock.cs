using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine.Drawing;

/// <summary>The per-camera uniforms, in the layout of the block in scene.glsl.</summary>
[StructLayout(LayoutKind.Sequential)]
struct SceneBlock
{
    public Matrix4x4 ViewProjection;
    public Matrix4x4 ShadowMatrix;

    /// <summary>The camera's place, and the time.</summary>
    public Vector4 Eye;

    /// <summary>Towards the sun, and the size of a texel of the shadow map, or 0 without shadows.</summary>
    public Vector4 Sun;

    /// <summary>The sun's colour, and the darkness of shadows.</summary>
    public Vector4 SunColor;

    public Vector4 SkyLight;
    public Vector4 GroundLight;

    /// <summary>The colour of far things, and where they begin to take it on.</summary>
    public Vector4 Haze;

    /// <summary>The haze's falloff, the number of lamps, and the viewport's size in pixels.</summary>
    public Vector4 View;

    /// <summary>See <see cref="ShadowMinMaxPass.ParamsFor"/>.</summary>
    public Vector4 ShadowTiling;

    /// <summary>X: the height of the floor that particles lie on.</summary>
    public Vector4 Floor;

    public PointLights.Slots LampPlaces;
    public PointLights.Slots LampColors;
}
