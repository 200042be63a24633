namespace Core.LiveOps.PowerPlay;

/// <summary>A rival of the running session. Its score isn't stored: it follows from these and the time.</summary>
public sealed class PowerPlayBotState
{
    public string Id { get; init; } = "";
    public string Name { get; init; } = "";
    public int[] Progress { get; init; } = [];
    public float[] Probability { get; init; } = [];
    public int CooldownMinutes { get; init; }
    public int WarmupMinutes { get; init; }
    public int MaxScore { get; init; }
    public int RollSeed { get; init; }
    public int TierIndex { get; init; }
    public int IconIndex { get; init; }
}
