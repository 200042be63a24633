using Engine.Objects;

namespace Engine.Animation;

/// <summary>Tracks of timed clips, played by a <see cref="TimelinePlayer"/>.</summary>
public sealed class Timeline : DataAsset
{
    [Authored] public List<TimelineTrack> Tracks { get; set; } = [];
}
