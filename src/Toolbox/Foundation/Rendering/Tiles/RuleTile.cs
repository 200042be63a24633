using System.Numerics;
using Engine.Drawing;
using Engine.Objects;

namespace Foundation.Rendering;

/// <summary>A tile that chooses its sprite by rules about its neighbours.</summary>
public partial class RuleTile : DataAsset
{
    [Authored] public Sprite? DefaultSprite { get; set; }

    [Authored] public SceneObject? DefaultGameObject { get; set; }

    /// <summary>The first that fits counts.</summary>
    [Authored] public List<TilingRule> TilingRules { get; set; } = [];

    /// <summary>All cells that any rule looks at, counted from the tile's own.</summary>
    [Authored] public List<Vector3> NeighborPositions { get; set; } = [];

    public enum OutputSprite
    {
        Single = 0,
        Random = 1,
        Animation = 2,
    }

    /// <summary>How a rule or its picture may be turned to fit.</summary>
    public enum Transform
    {
        Fixed = 0,
        Rotated = 1,
        MirrorX = 2,
        MirrorY = 3,
        MirrorXY = 4,
        RotatedMirror = 5,
    }
}
