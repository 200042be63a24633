using System.Numerics;
using Engine.Drawing;

namespace Foundation.Rendering;

/// <summary>A tile that chooses its sprite by rules about its neighbours.</summary>
public class RuleTile : DataAsset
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

    /// <summary>The output of a tile whose neighbours match a pattern.</summary>
    public sealed class TilingRule : TilingRuleOutput
    {
        /// <summary>A condition for each of <see cref="NeighborPositions"/>.</summary>
        [Authored] public List<int> Neighbors { get; set; } = [];

        /// <summary>Cells counted from the tile's own.</summary>
        [Authored] public List<Vector3> NeighborPositions { get; set; } = [];

        [Authored] public Transform RuleTransform { get; set; }
    }

    /// <summary>What a tile shows.</summary>
    public class TilingRuleOutput
    {
        [Authored] public int Id { get; set; }

        [Authored] public Sprite[] Sprites { get; set; } = [];

        [Authored] public SceneObject? GameObject { get; set; }

        [Authored] public float MinAnimationSpeed { get; set; }

        [Authored] public float MaxAnimationSpeed { get; set; }

        /// <summary>The scale of the noise that picks random sprites.</summary>
        [Authored] public float PerlinScale { get; set; }

        [Authored] public OutputSprite Output { get; set; }

        [Authored] public Transform RandomTransform { get; set; }
    }
}
