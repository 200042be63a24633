using Engine.Animation;
using Engine.Maths;

namespace Core.UI;

/// <summary>Sets the trigger "Play" after a random pause in a state: for a flourish now and then.</summary>
public sealed class DelayedStateEnterBehaviour : StateBehaviour
{
    [Authored] public float MinRandomDelay { get; set; } = 3;

    [Authored] public float MaxRandomDelay { get; set; } = 5;

    public override void OnStateEnter(Animator animator, AnimatorState state) => PlayLaterAsync(animator, state.Hash).Forget();

    async Promise PlayLaterAsync(Animator animator, int state)
    {
        await Promise.Wait(Rng.Shared.Range(MinRandomDelay, MaxRandomDelay));
        if (animator != null && animator.GetState().NameHash == state) animator.SetTrigger("Play");
    }
}
