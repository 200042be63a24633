using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine.Drawing;

/// <summary>The per-instance data of a mesh, in the layout of mesh.glsl.</summary>
[StructLayout(LayoutKind.Sequential)]
struct MeshInstance
{
    public Vector4 WorldX;
    public Vector4 WorldY;
    public Vector4 WorldZ;
    public PropertySlots Properties;

    public void SetPlace(in Matrix4x4 localToWorld)
    {
        WorldX = new Vector4(localToWorld.M11, localToWorld.M21, localToWorld.M31, localToWorld.M41);
        WorldY = new Vector4(localToWorld.M12, localToWorld.M22, localToWorld.M32, localToWorld.M42);
        WorldZ = new Vector4(localToWorld.M13, localToWorld.M23, localToWorld.M33, localToWorld.M43);
    }

    [InlineArray(MeshInputs.PropertyCount)]
    public struct PropertySlots
    {
        Vector4 m_first;
    }
}
