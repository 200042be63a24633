using Engine.Content;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>
/// The state machine of an <see cref="Animator"/>: states with their clips, and transitions. Authored as a file under content/.
/// </summary>
public sealed class AnimatorController : DataAsset, ISelfCheck
{
    readonly List<string> m_mistakes = [];
    ControllerParameter[] m_known = [];

    [Authored] Dictionary<string, ParameterKind> m_parameters = [];

    [Authored] List<Transition> m_transitions = [];

    public IReadOnlyList<ControllerParameter> Parameters => m_known;

    /// <summary>It begins with the first one.</summary>
    [Authored] internal List<AnimatorState> States { get; private set; } = [];

    /// <summary>Every clip of every state.</summary>
    internal IEnumerable<AnimationClip> Clips => States.Select(static s => s.Clip).OfType<AnimationClip>();

    public override void OnLoaded()
    {
        m_known = [.. m_parameters.Select(static p => new ControllerParameter(p.Key, Animator.HashOf(p.Key), p.Value))];
        Connect(m_mistakes.Add);
    }

    internal AnimatorState? Find(int nameHash)
    {
        foreach (var state in States)
        {
            if (state.Hash == nameHash) return state;
        }

        return null;
    }

    /// <summary>-1 if there is none.</summary>
    internal int IndexOf(int parameterHash)
    {
        for (int i = 0; i < m_known.Length; i++)
        {
            if (m_known[i].Hash == parameterHash) return i;
        }

        return -1;
    }

    void ISelfCheck.FindMistakes(Action<string> report) => m_mistakes.ForEach(report);

    /// <summary>Gives every state its transitions, those from any state first.</summary>
    void Connect(Action<string> report)
    {
        foreach (var state in States)
        {
            state.Transitions =
                [.. m_transitions.Where(static t => t.From.Length == 0), .. m_transitions.Where(t => t.From == state.Name)];
        }

        foreach (var transition in m_transitions)
        {
            transition.Connect(this, Find(Animator.HashOf(transition.To)), report);
            foreach (string name in new[] { transition.From, transition.To })
            {
                if (name.Length > 0 && Find(Animator.HashOf(name)) == null)
                    report($"The transition {transition} names the state \"{name}\", which isn't there"
                        + Suggestion.For(name, States.Select(static s => s.Name)));
            }
        }
    }
}

/// <summary>A parameter of an <see cref="Animator"/>: code sets it, and the conditions of transitions test it.</summary>
/// <param name="Hash">See <see cref="Animator.HashOf"/>.</param>
public readonly record struct ControllerParameter(string Name, int Hash, ParameterKind Kind);
