using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine.Drawing;

/// <summary>Numbers that travel with a quad for a shader that knows what they mean. Bodies have them as instance values of these names.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct QuadExtras(Vector4 First, Vector4 Second)
{
    internal static readonly ShaderProperty FirstName = new("_Custom1"), SecondName = new("_Custom2");
}
