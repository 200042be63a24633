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
