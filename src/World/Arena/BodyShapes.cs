using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Measures a body's visible meshes, without its particles, trails and shadow twins.</summary>
static class BodyShapes
{
    static readonly List<MeshRenderer> s_renderers = [];

    /// <summary>The list is reused by the next call.</summary>
    public static List<MeshRenderer> Of(SceneObject visual)
    {
        s_renderers.Clear();
        visual.GetAllBelow(s_renderers);
        s_renderers.RemoveAll(static body => !body.Enabled || body.Shadows == ShadowMode.Only || body.Mesh == null);
        return s_renderers;
    }

    /// <summary>The bounds of the meshes in the given space; empty if none is visible.</summary>
    public static Bounds Measure(SceneObject visual, in Matrix4x4 worldToSpace)
    {
        var bounds = Bounds.Empty;
        foreach (var body in Of(visual))
            bounds = bounds.Union(body.Mesh!.Bounds.Transform(body.Owner.LocalToWorld * worldToSpace));
        return bounds;
    }

    /// <summary>The bounds of the part of a box that lies below a height.</summary>
    public static Bounds PartBelow(in Bounds box, in Matrix4x4 matrix, float height)
    {
        var part = Bounds.Empty;
        for (int i = 0; i < 8; i++)
        {
            var corner = Vector3.Transform(box.Corner(i), matrix);
            if (corner.Y > height) continue;
            part = part.Union(corner);
            for (int axis = 1; axis < 8; axis <<= 1)
            {
                var other = Vector3.Transform(box.Corner(i ^ axis), matrix);
                if (other.Y > height) part = part.Union(Vector3.Lerp(corner, other, (height - corner.Y) / (other.Y - corner.Y)));
            }
        }

        return part;
    }
}
