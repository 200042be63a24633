namespace Core.LiveOps.BrumoLeague;

/// <summary>One rival of the week, as it is saved.</summary>
public sealed class BrumoLeagueBotState
{
    public string Id { get; set; } = "";
    public string Name { get; set; } = "";
    public int Points { get; set; }
    public BrumoLeagueBotBand Band { get; set; }

    /// <summary>The place of the bot's behaviour in the band's pool; also part of the seed of its rolls.</summary>
    public int ConfigIndex { get; set; }

    public int IconIndex { get; set; }
    public int FrameIndex { get; set; }

    /// <summary>The bot is pushed to reach the demotion line.</summary>
    public bool Required { get; set; }

    public BrumoLeagueBotConfigSnapshot? Cfg { get; set; }
    public int LastMoveTick { get; set; }
    public long LastProgressMs { get; set; }
    public int TieBreak { get; set; }
}

/// <summary>The zone that a bot is built to finish in.</summary>
public enum BrumoLeagueBotBand
{
    Mid = 0,
    Promote = 1,
    Demote = 2,
}

/// <summary>A bot's behaviour as it was when the week began.</summary>
public sealed class BrumoLeagueBotConfigSnapshot
{
    public int[] Progress { get; set; } = [];
    public float[] Probability { get; set; } = [];
    public int CooldownMinutes { get; set; }
    public int WarmupMinutes { get; set; }
    public int NightShiftMinutes { get; set; }

    public static BrumoLeagueBotConfigSnapshot? Of(BrumoLeagueConfig.BotConfig config) => !config.IsValid ? null : new()
    {
        Progress = [.. config.Progress],
        Probability = [.. config.Probability],
        CooldownMinutes = config.CooldownMinutes,
        WarmupMinutes = config.WarmupMinutes,
        NightShiftMinutes = config.NightShiftMinutes,
    };

    public BrumoLeagueConfig.BotConfig ToConfig() => new(Progress, Probability, CooldownMinutes, WarmupMinutes, NightShiftMinutes);
}
