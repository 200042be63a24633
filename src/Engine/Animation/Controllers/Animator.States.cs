using Engine.Logging;

namespace Engine.Animation;

/// <summary>The current states, and the notifications of their changes.</summary>
public sealed partial class Animator
{
    readonly List<ClipEvent> m_events = [];
    readonly Queue<StateChange> m_news = new();

    public bool HasState(string name, int layer = 0) => HasState(HashOf(name), layer);

    public bool HasState(int hash, int layer = 0) =>
        m_controller != null && layer < m_controller.Layers.Count && m_controller.Layers[layer].Find(hash) != null;

    /// <summary>Goes to a state at once, from a share of its length on.</summary>
    /// <param name="layer">-1 for the first one that has such a state.</param>
    public void Play(string state, int layer = -1, float normalizedTime = 0) => Play(HashOf(state), layer, normalizedTime, state);

    /// <inheritdoc cref="Play(string, int, float)"/>
    public void Play(int stateHash, int layer = -1, float normalizedTime = 0) => Play(stateHash, layer, normalizedTime, null);

    public AnimatorStateInfo GetState(int layer = 0)
    {
        EnsureLayers();
        if (layer >= m_layers.Length || m_layers[layer].State is not { } state) return default;
        return new AnimatorStateInfo(state.Hash, (float)m_layers[layer].Progress, state.Length, state.Loops);
    }

    internal void Note(StateChange change)
    {
        if (change.State.Behaviours.Count > 0) m_news.Enqueue(change);
    }

    void Play(int hash, int layer, float normalizedTime, string? name)
    {
        ThrowIfDead();
        EnsureLayers();
        for (int i = Math.Max(layer, 0); i < m_layers.Length && (layer < 0 || i == layer); i++)
        {
            if (m_layers[i].Layer.Find(hash) is not { } state) continue;
            m_layers[i].Start(state, normalizedTime, 0);
            HasJustBegun = true;
            return;
        }

        EngineLog.Warning($"The animator of {Owner.Name} has no state {name ?? hash.ToString()}.", this);
    }

    /// <summary>
    /// Runs after the pose is written, as listeners may do anything: play another state, or destroy the object.
    /// </summary>
    void RaiseEvents()
    {
        while (m_news.TryDequeue(out var change))
        {
            foreach (var behaviour in change.State.Behaviours)
            {
                try
                {
                    if (change.HasEntered) behaviour.OnStateEnter(this, change.State, change.Layer);
                    else behaviour.OnStateExit(this, change.State, change.Layer);
                }
                catch (Exception e)
                {
                    string method = change.HasEntered ? nameof(StateBehaviour.OnStateEnter) : nameof(StateBehaviour.OnStateExit);
                    EngineLog.CallbackFailed(behaviour, method, e);
                }
            }
        }

        ClipEvent.DispatchAll(m_events, this);
    }
}
