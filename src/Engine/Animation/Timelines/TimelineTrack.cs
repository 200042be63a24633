using Engine.Objects;

namespace Engine.Animation;

/// <summary>Clips of a timeline that belong together.</summary>
public class TimelineTrack
{
    [Authored] public List<PlayableAsset> Clips { get; set; } = [];
}
