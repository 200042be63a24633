namespace Core.LiveOps.TowerTrap;

/// <summary>A row of decorations that is copied along the tower's height.</summary>
public sealed class TowerTrapTowerRepeat
{
    /// <summary>Used in turn.</summary>
    [Authored] public List<SceneObject> Templates { get; set; } = [];

    [Authored] public SceneObject Parent { get; set; } = null!;
    [Authored] public float StartY { get; set; }
    [Authored] public float Spacing { get; set; } = 1;
    [Authored] public TowerTrapTowerEdge Until { get; set; }
    [Authored] public float UntilOffset { get; set; }

    /// <summary>The first copy stands at the upper end, and the others follow downwards.</summary>
    [Authored] public bool AlignToTop { get; set; }

    /// <summary>Every other copy is mirrored across the tower's axis.</summary>
    [Authored] public bool AlternateSides { get; set; }

    public IEnumerable<(SceneObject Template, float Y, bool IsMirrored)> Copies(TowerTrapTowerLayout layout, int requiredWins)
    {
        float endY = layout.EdgeY(Until, requiredWins) + UntilOffset;
        int count = Templates.Count > 0 ? TowerTrapTowerLayout.RepeatCount(StartY, endY, Spacing) : 0;
        return Enumerable.Range(0, count).Select(i =>
            (Templates[i % Templates.Count], AlignToTop ? endY - Spacing * i : StartY + Spacing * i, AlternateSides && i % 2 == 1));
    }
}
