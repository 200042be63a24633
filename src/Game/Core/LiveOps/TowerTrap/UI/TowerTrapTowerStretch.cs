using Engine.UI;

namespace Core.LiveOps.TowerTrap;

/// <summary>An image that reaches from a fixed height up to an edge of the tower.</summary>
public sealed class TowerTrapTowerStretch
{
    [Authored] public Rect Target { get; set; } = null!;
    [Authored] public float BottomY { get; set; }
    [Authored] public TowerTrapTowerEdge Until { get; set; }
    [Authored] public float UntilOffset { get; set; }

    public void Apply(TowerTrapTowerLayout layout, int requiredWins)
    {
        float height = layout.EdgeY(Until, requiredWins) + UntilOffset - BottomY;
        if (height <= 0) return;
        Target.Height = height;
        Target.AnchoredPosition = Target.AnchoredPosition with { Y = BottomY + height * Target.Pivot.Y };
    }
}
