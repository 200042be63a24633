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

    /// <summary>The states of the lowest layer, which begins with the first one.</summary>
    [Authored] List<AnimatorState> m_states = [];

    [Authored] List<Transition> m_transitions = [];

    /// <summary>Further layers, each laid over those before it.</summary>
    [Authored] List<AnimatorLayer> m_layers = [];

    public IReadOnlyList<ControllerParameter> Parameters => m_known;

    public IReadOnlyList<AnimatorLayer> Layers => m_layers;

    /// <summary>Every clip of every state.</summary>
    internal IEnumerable<AnimationClip> Clips =>
        m_layers.SelectMany(static l => l.States).Select(static s => s.Clip).OfType<AnimationClip>();

    public override void OnLoaded()
    {
        m_known = [.. m_parameters.Select(static p => new ControllerParameter(p.Key, Animator.HashOf(p.Key), p.Value))];
        m_layers.Insert(0, new AnimatorLayer(m_states, m_transitions));
        foreach (var layer in m_layers) layer.Connect(this, m_mistakes.Add);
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
}

/// <summary>A parameter of an <see cref="Animator"/>: code sets it, and the conditions of transitions test it.</summary>
/// <param name="Hash">See <see cref="Animator.HashOf"/>.</param>
public readonly record struct ControllerParameter(string Name, int Hash, ParameterKind Kind);
