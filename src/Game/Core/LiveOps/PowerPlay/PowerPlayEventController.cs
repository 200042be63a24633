using Core.Gameplay;

namespace Core.LiveOps.PowerPlay;

/// <summary>The daily race. While none is held, levels earn no points.</summary>
public sealed class PowerPlayEventController
{
    public static PowerPlayEventController? Instance => null;

    public bool IsUnlocked => false;

    public bool IsSessionLive => false;

    public int PointsForDifficulty(LevelDifficulty difficulty) => 0;
}
