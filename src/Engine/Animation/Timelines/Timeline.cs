using Engine.Objects;

namespace Engine.Animation;

/// <summary>What happens one after the other, by the clock, as <see cref="TimelinePlayer"/> plays it.</summary>
public sealed class Timeline : DataAsset
{
    [Authored] public List<TimelineTrack> Tracks { get; set; } = [];
}
