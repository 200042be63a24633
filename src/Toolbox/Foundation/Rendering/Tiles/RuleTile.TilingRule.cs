using System.Numerics;
using Engine.Objects;

namespace Foundation.Rendering;

public partial class RuleTile
{
    /// <summary>The output of a tile whose neighbours match a pattern.</summary>
    public sealed class TilingRule : TilingRuleOutput
    {
        /// <summary>A condition for each of <see cref="NeighborPositions"/>.</summary>
        [Authored] public List<int> Neighbors { get; set; } = [];

        /// <summary>Cells counted from the tile's own.</summary>
        [Authored] public List<Vector3> NeighborPositions { get; set; } = [];

        [Authored] public Transform RuleTransform { get; set; }
    }
}
