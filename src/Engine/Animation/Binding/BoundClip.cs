namespace Engine.Animation;

/// <summary>A clip whose tracks are resolved to the members of one object.</summary>
sealed record BoundClip(AnimationClip Clip, BoundTrack[] Tracks);

/// <summary>A track with the index of its values in a <see cref="Pose"/>.</summary>
/// <param name="Offset">Added to each of the track's values.</param>
readonly record struct BoundTrack(Track Track, int First, int Count, float Offset);
