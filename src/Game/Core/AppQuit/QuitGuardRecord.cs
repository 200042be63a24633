namespace Core.AppQuit;

/// <summary>What a guard had at stake when the player looked away.</summary>
public sealed class QuitGuardRecord
{
    public string GuardKey { get; set; } = "";

    /// <summary>The run that wrote it.</summary>
    public long Session { get; set; }

    /// <summary>UTC.</summary>
    public long QuitTimeTicks { get; set; }

    public string Payload { get; set; } = "";
}
