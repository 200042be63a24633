using System.Diagnostics.CodeAnalysis;
using Engine.Drawing;
using Engine.Maths;
using Engine.UI;

namespace Core.LiveOps.BrumoLeague;

/// <summary>The looks of all tiers. A view keeps its authored look for a tier that is missing here.</summary>
public sealed class BrumoLeagueTierVisualConfig : DataAsset
{
    [Authored] public List<BrumoLeagueTierVisual> TierVisuals { get; set; } = [];

    public bool TryGetVisual(BrumoLeagueTier tier, [NotNullWhen(true)] out BrumoLeagueTierVisual? visual) =>
        (visual = TierVisuals.Find(each => each.Tier == tier)) != null;
}

/// <summary>The look of one tier, on all of the league's screens.</summary>
public sealed class BrumoLeagueTierVisual
{
    [Authored] public BrumoLeagueTier Tier { get; set; }
    [Authored] public string NameLocKey { get; set; } = "";

    /// <summary>The colour of the rays behind the podium and the cup.</summary>
    [Authored] public Color BGColor { get; set; }

    [Authored] public Sprite Cup { get; set; } = null!;

    /// <summary>The cup in the size of the menu's button.</summary>
    [Authored] public Sprite Badge { get; set; } = null!;

    /// <summary>The shell that stands for a point.</summary>
    [Authored] public Sprite Collectible { get; set; } = null!;

    /// <summary>Hangs on either side of the podium.</summary>
    [Authored] public Sprite Flag { get; set; } = null!;

    [Authored] public Sprite Ribbon { get; set; } = null!;
    [Authored] public Sprite RankBG { get; set; } = null!;

    /// <summary>For lettering on the ribbon and the rank's disc.</summary>
    [Authored] public TextStyle Lettering { get; set; } = null!;

    /// <summary>At the week's end, on the tier's name and on the line that announces a move into it.</summary>
    [Authored] public TextGradient? Gradient { get; set; }
}
