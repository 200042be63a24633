namespace Core.LiveOps.BrumoLeague;

/// <summary>The steps of the weekly league, from the lowest.</summary>
public enum BrumoLeagueTier
{
    Bronze = 0,
    Silver = 1,
    Gold = 2,
    Platinum = 3,
    Diamond = 4,
    Master = 5,
    Elite = 6,
    Prestige = 7,
}
