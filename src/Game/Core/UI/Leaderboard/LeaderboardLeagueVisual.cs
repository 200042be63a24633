using Core.LiveOps.BrumoLeague;
using Engine.Drawing;

namespace Core.UI;

/// <summary>The badge of a league in a row of the leaderboard.</summary>
public sealed class LeaderboardLeagueVisual
{
    [Authored] public BrumoLeagueTier Tier { get; set; }

    [Authored] public Sprite? BgSprite { get; set; }

    [Authored] public Sprite? IconSprite { get; set; }
}
