using Engine.Content;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>A mesh described by its parts, as in the files under content/models.</summary>
public sealed class MeshModel : DataAsset
{
    /// <summary>Reused, so that its buffers are allocated once.</summary>
    static readonly MeshBuilder s_builder = new();

    [Authored] public List<MeshPart> Parts { get; set; } = [];

    /// <summary>"box", "cylinder", "sphere" and "plane" need no file; everything else is the path of a model.</summary>
    internal static Mesh? LoadMesh(string path)
    {
        var simple = BuildSimple(path);
        if (simple != null) return simple;
        var model = Assets.Find<MeshModel>(path);
        return model != null ? model.Build() : null;
    }

    internal Mesh Build() => Build(Name, roundsLater: false, [.. Parts]);

    /// <summary>Shapes of size 1. Edges of boxes and cylinders are rounded by the material.</summary>
    static Mesh? BuildSimple(string name)
    {
        MeshPart? part = name switch
        {
            "box" => new BoxPart(),
            "cylinder" => new CylinderPart(),
            "sphere" => new CapsulePart(),
            "plane" => new PlanePart(),
            _ => null,
        };
        return part == null ? null : Build(name, roundsLater: name is "box" or "cylinder", part);
    }

    static Mesh Build(string name, bool roundsLater, params MeshPart[] parts)
    {
        var mesh = BuildParts(isCoarse: false);
        mesh.BuildCoarse = () => BuildParts(isCoarse: true);
        return mesh;

        Mesh BuildParts(bool isCoarse)
        {
            s_builder.Clear();
            (s_builder.RoundsLater, s_builder.IsCoarse) = (roundsLater, isCoarse);
            foreach (var part in parts) part.AddTo(s_builder);
            return s_builder.Build(name);
        }
    }
}
