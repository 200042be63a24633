using System.Diagnostics.CodeAnalysis;

namespace Core.LiveOps.BrumoLeague;

/// <summary>The looks of all tiers. A view keeps its authored look for a tier that is missing here.</summary>
public sealed class BrumoLeagueTierVisualConfig : DataAsset
{
    [Authored] public List<BrumoLeagueTierVisual> TierVisuals { get; set; } = [];

    public bool TryGetVisual(BrumoLeagueTier tier, [NotNullWhen(true)] out BrumoLeagueTierVisual? visual) =>
        (visual = TierVisuals.Find(each => each.Tier == tier)) != null;
}
