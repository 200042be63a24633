namespace Core.Gameplay;

/// <summary>Whether the stages were shown before play.</summary>
public enum StagePreviewStatus
{
    NotShown = 0,
    Running = 1,
    Completed = 2,
}
