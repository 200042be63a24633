namespace Engine.Animation;

/// <summary>The runtime instance of a timeline clip, for one playback.</summary>
public abstract class PlayableBehaviour
{
    /// <summary>The timeline has reached the clip.</summary>
    public virtual void OnBehaviourPlay() { }

    /// <summary>The clip is over, or the timeline was stopped within it.</summary>
    public virtual void OnBehaviourPause() { }
}
