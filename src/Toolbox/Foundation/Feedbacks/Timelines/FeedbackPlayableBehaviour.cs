/*
 * Plays its feedback when the timeline starts the behaviour; in continuous mode it only logs a
 * warning.
 */
using Engine.Animation;

namespace Foundation.Feedbacks;

public sealed class FeedbackPlayableBehaviour(Feedback feedback, bool shakeContinuous) : PlayableBehaviour
{
    public override void OnBehaviourPlay()
    {
        if (shakeContinuous) Log.Warning("Continuous shake not implemented in this version of FeedbackPlayableBehaviour.");
        else feedback.Play();
    }
}
