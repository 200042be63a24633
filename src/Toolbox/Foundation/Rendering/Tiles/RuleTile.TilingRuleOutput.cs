/*
 * Holds only authored data: the conditions for a match are in TilingRule, which inherits from this
 * class. Sprites start out empty and GameObject may be null, so code that reads an output has to
 * allow for both.
 */
using Engine.Drawing;
using Engine.Objects;

namespace Foundation.Rendering;

public partial class RuleTile
{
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
