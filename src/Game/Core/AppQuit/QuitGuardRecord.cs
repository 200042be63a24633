namespace Core.AppQuit;

/// <summary>A guard's state, saved when the game lost focus.</summary>
public sealed class QuitGuardRecord
{
    public string GuardKey { get; set; } = "";

    /// <summary>The run that wrote it.</summary>
    public long Session { get; set; }

    /// <summary>The attempt at a level that was running, if any.</summary>
    public string AttemptId { get; set; } = "";

    /// <summary>UTC.</summary>
    public long QuitTimeTicks { get; set; }

    public string Payload { get; set; } = "";
}
