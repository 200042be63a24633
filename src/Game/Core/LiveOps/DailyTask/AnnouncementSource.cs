namespace Core.LiveOps.DailyTask;

/// <summary>The moments at which a finished daily task may be announced.</summary>
[Flags]
public enum AnnouncementSource
{
    None = 0,
    ProgressInstant = 1,
    BackToMainFromLevel = 2,
    ResultClaim = 4,
    All = -1,
}
