using Engine.Animation;

namespace Foundation.Feedbacks;

/// <summary>A timeline track of <see cref="FeedbackPlayableAsset"/>s.</summary>
public sealed class FeedbackTrack : TimelineTrack;
