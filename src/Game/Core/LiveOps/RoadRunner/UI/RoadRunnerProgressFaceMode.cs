namespace Core.LiveOps.RoadRunner;

/// <summary>When the ring around the ladder's menu button is seen.</summary>
public enum RoadRunnerProgressFaceMode
{
    /// <summary>The face fades in for a climb, and out after it.</summary>
    Switching = 0,

    AlwaysVisible = 1,
}
