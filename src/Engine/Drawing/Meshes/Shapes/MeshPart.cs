using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>A shape within a mesh that is described by a content file.</summary>
public abstract class MeshPart
{
    [Authored] public Vector3 Position { get; set; }

    /// <summary>In degrees, about z, then x, then y.</summary>
    [Authored] public Vector3 Rotation { get; set; }

    [Authored] public Vector3 Scale { get; set; } = Vector3.One;

    /// <summary>Multiplied with the colour of the material.</summary>
    [Authored] public Color Color { get; set; } = Color.White;

    /// <summary>The number of the renderer's material.</summary>
    [Authored] public int Material { get; set; }

    public void AddTo(MeshBuilder mesh)
    {
        mesh.Color = Color;
        mesh.Material = Material;
        mesh.Place = Matrix4x4.CreateScale(Scale)
            * Matrix4x4.CreateFromQuaternion(Angles.FromEuler(Rotation))
            * Matrix4x4.CreateTranslation(Position);
        Build(mesh);
    }

    protected abstract void Build(MeshBuilder mesh);
}
