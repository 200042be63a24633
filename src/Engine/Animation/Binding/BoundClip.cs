namespace Engine.Animation;

/// <summary>A clip whose tracks are resolved to the members of one object.</summary>
sealed record BoundClip(AnimationClip Clip, BoundTrack[] Tracks);
