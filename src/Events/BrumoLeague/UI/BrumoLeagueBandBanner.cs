namespace Core.LiveOps.BrumoLeague;

/// <summary>The edge of a zone in the table, with the cup of the tier that the zone leads to.</summary>
public sealed class BrumoLeagueBandBanner : Component
{
    [Authored] BrumoLeagueTierView m_tierView = null!;
    [Authored] bool m_promotes;

    public void Bind(BrumoLeagueTier tier) =>
        m_tierView.Show(m_promotes ? BrumoLeagueTiers.Promote(tier) : BrumoLeagueTiers.Demote(tier));
}
