using Engine.Drawing;

namespace Core.LiveOps.BrumoLeague;

/// <summary>The league's button in the menu.</summary>
public sealed class BrumoLeagueMenuButton : Component
{
    /// <summary>What this week's points look like; none outside of a league.</summary>
    public static Sprite? CurrentCollectible => null;
}
