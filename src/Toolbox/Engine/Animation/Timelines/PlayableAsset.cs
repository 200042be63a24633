namespace Engine.Animation;

/// <summary>Base of timeline clips: holds the timing, while derived classes add the action.</summary>
public abstract class PlayableAsset
{
    /// <summary>Seconds from the timeline's start.</summary>
    [Authored] public float Start { get; set; }

    [Authored] public float Duration { get; set; }

    public float End => Start + Duration;

    /// <param name="owner">The object whose timeline plays.</param>
    public abstract PlayableBehaviour CreatePlayable(SceneObject owner);
}

/// <summary>The runtime instance of a timeline clip, for one playback.</summary>
public abstract class PlayableBehaviour
{
    /// <summary>The timeline has reached the clip.</summary>
    public virtual void OnBehaviourPlay() { }

    /// <summary>The clip is over, or the timeline was stopped within it.</summary>
    public virtual void OnBehaviourPause() { }
}
