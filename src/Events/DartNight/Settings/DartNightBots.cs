namespace Core.LiveOps.DartNight;

/// <summary>How the rivals play, the strongest first. Further bots wrap around. The built-in ones play a night of three days.</summary>
public sealed class DartNightBots : DataAsset
{
    [Authored]
    List<BotConfig> m_rows =
    [
        Row(64, 0, [.1f, .1f, .15f, .2f, .25f, .2f], [0, 1, 2, 3, 4, 7]),
        Row(74, 5, [.1f, .1f, .1f, .15f, .25f, .3f], [0, 1, 2, 3, 4, 6]),
        Row(74, 0, [.2f, .15f, .3f, .1f, .15f, .1f], [0, 1, 2, 3, 8, 10]),
        Row(85, 0, [.15f, .2f, .23f, .2f, .1f, .12f], [0, 1, 2, 6, 7, 8]),
        Row(72, 8, [.25f, .2f, .15f, .19f, .13f, .08f], [0, 1, 2, 3, 10, 12]),
        Row(80, 0, [.15f, .15f, .1f, .2f, .25f, .15f]),
        Row(85, 3, [.12f, .1f, .2f, .15f, .33f, .1f]),
        Row(117, 0, [.2f, .25f, .15f, .1f, .15f, .15f]),
        Row(127, 0, [.15f, .15f, .25f, .15f, .2f, .1f]),
        Row(122, 0, [.15f, .2f, .2f, .1f, .2f, .15f]),
        Row(101, 0, [.25f, .3f, .15f, .1f, .1f, .1f]),
        Row(90, 0, [.15f, .5f, .15f, .1f, .05f, .05f]),
        Row(98, 0, [.3f, .2f, .2f, .18f, .1f, .02f]),
        Row(111, 0, [.15f, .3f, .2f, .3f, .05f, 0]),
        Row(117, 0, [.2f, .3f, .2f, .2f, .07f, .03f]),
        Row(95, 3, [.3f, .26f, .2f, .1f, 0, .14f]),
        Row(90, 2, [.4f, .22f, .15f, .12f, .1f, .01f]),
        Row(117, 0, [.45f, .4f, .05f, .05f, .03f, .02f]),
        Row(122, 0, [.6f, .23f, .1f, .02f, .05f, 0]),
        Row(133, 0, [.7f, .14f, .03f, .05f, .07f, .01f]),
    ];

    public BotConfig GetBotConfig(int index) => m_rows[(index % m_rows.Count + m_rows.Count) % m_rows.Count];

    static BotConfig Row(int cooldown, int warmup, List<float> weights, List<int>? wins = null) => new()
    {
        Progress = wins ?? [0, 1, 2, 3, 4, 5],
        Probability = weights,
        CooldownMinutes = cooldown,
        WarmupMinutes = warmup,
    };

    public sealed class BotConfig
    {
        /// <summary>The levels that it may win in one move; 0 loses its streak.</summary>
        [Authored] public List<int> Progress { get; set; } = [];

        /// <summary>A weight for each of them.</summary>
        [Authored] public List<float> Probability { get; set; } = [];

        [Authored] public int CooldownMinutes { get; set; }

        [Authored] public int WarmupMinutes { get; set; }
    }
}
