namespace Core.LiveOps.DartNight;

/// <summary>One rival of a night.</summary>
public sealed class BotState
{
    public string Id { get; set; } = "";

    public string Name { get; set; } = "";

    public int Score { get; set; }

    /// <summary>The bot's row of <see cref="DartNightBots"/>, and the seed of its rolls.</summary>
    public int ConfigIndex { get; set; }

    public int IconIndex { get; set; }

    public int FrameIndex { get; set; }

    public int Winstreak { get; set; }

    public bool IsFinished { get; set; }

    public int LastMoveMinute { get; set; }
}
