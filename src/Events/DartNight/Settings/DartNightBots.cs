namespace Core.LiveOps.DartNight;

/// <summary>How the rivals play, the strongest first. Further bots wrap around.</summary>
public sealed class DartNightBots : DataAsset
{
    [Authored] List<BotConfig> m_rows = [];

    public BotConfig GetBotConfig(int index) => m_rows[(index % m_rows.Count + m_rows.Count) % m_rows.Count];

    public sealed class BotConfig
    {
        /// <summary>The levels that it may win in one move; 0 loses its streak.</summary>
        [Authored] public List<int> Progress { get; set; } = [0, 1, 2, 3, 4, 5];

        /// <summary>A weight for each of them.</summary>
        [Authored] public List<float> Probability { get; set; } = [];

        [Authored] public int CooldownMinutes { get; set; }

        [Authored] public int WarmupMinutes { get; set; }
    }
}
