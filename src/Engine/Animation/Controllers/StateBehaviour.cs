namespace Engine.Animation;

/// <summary>
/// Callbacks for when an animator enters or leaves a state. One instance serves all animators that share the controller, so it
/// must keep no per-animator state.
/// </summary>
public abstract class StateBehaviour
{
    public virtual void OnStateEnter(Animator animator, AnimatorState state) { }

    public virtual void OnStateExit(Animator animator, AnimatorState state) { }
}
