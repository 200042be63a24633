using Engine.Animation;

namespace Foundation.Feedbacks;

/// <summary>Plays a feedback when a timeline reaches it.</summary>
public sealed class FeedbackPlayableAsset : PlayableAsset
{
    [Authored] public Feedback Feedback { get; set; } = new();

    /// <summary>Reserved for shakes that last as long as the clip.</summary>
    [Authored] public bool ShakeContinuous { get; set; }

    public override PlayableBehaviour CreatePlayable(SceneObject owner) =>
        new FeedbackPlayableBehaviour(Feedback, ShakeContinuous);
}
