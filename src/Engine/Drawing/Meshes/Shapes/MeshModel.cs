using Engine.Objects;

namespace Engine.Drawing;

/// <summary>A mesh described by its parts, as in the files under content/meshes.</summary>
public sealed class MeshModel : DataAsset
{
    [Authored] public List<MeshPart> Parts { get; set; } = [];

    /// <summary>The shapes that need no file, all of size 1: their edges are rounded by the material.</summary>
    internal static Mesh? BuiltIn(string name)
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

    internal Mesh Build() => Build(Name, roundsLater: false, [.. Parts]);

    static Mesh Build(string name, bool roundsLater, params ReadOnlySpan<MeshPart> parts)
    {
        var mesh = new MeshBuilder { RoundsLater = roundsLater };
        foreach (var part in parts) part.AddTo(mesh);
        return mesh.Build(name);
    }
}
