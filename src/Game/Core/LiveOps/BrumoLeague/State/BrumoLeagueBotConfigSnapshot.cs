namespace Core.LiveOps.BrumoLeague;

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
