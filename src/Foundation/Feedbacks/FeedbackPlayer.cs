/*
 * Holds authored feedbacks on a component and hands each call on to Feedback.Play with its
 * defaults, strength 1 and all parts.
 */
using Engine.Objects;

namespace Foundation.Feedbacks;

/// <summary>Plays feedbacks for buttons and for events of animations.</summary>
public sealed class FeedbackPlayer : Component
{
    [Authored] public Feedback Feedback { get; set; } = new();

    [Authored] public List<Feedback> Feedbacks { get; set; } = [];

    /// <summary>For what appears, such as a popup.</summary>
    [Authored] public bool PlaysOnEnable { get; set; }

    public override void OnEnable()
    {
        if (PlaysOnEnable) Play();
    }

    [Callable]
    public void Play() => Feedback.Play();

    [Callable]
    public void PlayFeedback() => Feedback.Play();

    [Callable]
    public void PlayMulti(int index)
    {
        // With three entries, 0 to 2 play; -1 or 3 plays nothing and is logged rather than thrown,
        // so the caller carries on.
        if (index >= 0 && index < Feedbacks.Count) Feedbacks[index].Play();
        else Log.Exception(new ArgumentException($"Invalid feedback index: {index}. Count: {Feedbacks.Count}"), this);
    }
}
