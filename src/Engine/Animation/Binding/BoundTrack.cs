namespace Engine.Animation;

/// <summary>A track with the place of its numbers in a <see cref="Pose"/>.</summary>
/// <param name="Offset">Added to each of them.</param>
readonly record struct BoundTrack(Track Track, int First, int Count, float Offset);
