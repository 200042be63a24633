namespace Engine.Animation;

/// <summary>A clip whose tracks know what they move on one object.</summary>
sealed record BoundClip(AnimationClip Clip, BoundTrack[] Tracks);
