using Engine.Animation;

namespace Foundation.Feedbacks;

/// <summary>For <see cref="FeedbackPlayableAsset"/>s.</summary>
public sealed class FeedbackTrack : TimelineTrack;
