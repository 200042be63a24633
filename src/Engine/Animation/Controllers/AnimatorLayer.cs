using Engine.Content;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>A set of states of which one plays at a time, on top of the layers below it.</summary>
[ContentName("Layer")]
public sealed class AnimatorLayer
{
    public AnimatorLayer() { }

    internal AnimatorLayer(List<AnimatorState> states, List<Transition> transitions) =>
        (States, Transitions) = (states, transitions);

    /// <summary>How much it covers of the layers below, from 0 to 1.</summary>
    [Authored] public float Weight { get; private set; } = 1;

    /// <summary>The first one is where the layer begins.</summary>
    [Authored] public List<AnimatorState> States { get; private set; } = [];

    [Authored] internal List<Transition> Transitions { get; private set; } = [];

    public AnimatorState? Find(int nameHash)
    {
        foreach (var state in States)
        {
            if (state.Hash == nameHash) return state;
        }

        return null;
    }

    /// <summary>Gives every state its transitions, those from any state first.</summary>
    internal void Connect(AnimatorController controller, Action<string> report)
    {
        foreach (var state in States)
        {
            state.Transitions =
                [.. Transitions.Where(static t => t.From.Length == 0), .. Transitions.Where(t => t.From == state.Name)];
        }

        foreach (var transition in Transitions)
        {
            transition.Connect(controller, Find(Animator.HashOf(transition.To)), report);
            foreach (string name in new[] { transition.From, transition.To })
            {
                if (name.Length > 0 && Find(Animator.HashOf(name)) == null)
                    report($"The transition {transition} names the state \"{name}\", which isn't there"
                        + Suggestion.For(name, States.Select(static s => s.Name)));
            }
        }
    }
}
