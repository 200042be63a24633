namespace Engine.Animation;

/// <summary>
/// What happens when an animator enters or leaves a state. One of these serves all animators that share the controller,
/// so it keeps nothing about any of them.
/// </summary>
public abstract class StateBehaviour
{
    public virtual void OnStateEnter(Animator animator, AnimatorState state, int layer) { }

    public virtual void OnStateExit(Animator animator, AnimatorState state, int layer) { }
}
