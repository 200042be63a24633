using Engine.Content;
using Engine.Logging;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>
/// Runs the state machine of an <see cref="AnimatorController"/> on its object and its descendants. Members that the current
/// state doesn't animate keep their rest values. Deactivating and reactivating the object restarts it.
/// </summary>
public sealed class Animator : AnimationPlayer, ISelfCheck
{
    AnimatorController? m_controller;
    StateMachine? m_machine;
    readonly List<ClipEvent> m_events = [];
    readonly Queue<(AnimatorState State, bool HasEntered)> m_news = new();
    double[] m_parameters = [];

    [Authored]
    public AnimatorController? Controller
    {
        get => m_controller;
        set
        {
            if (Set(ref m_controller, value)) Forget();
        }
    }

    /// <summary>0 freezes the pose.</summary>
    [Authored] public float Speed { get; set; } = 1;

    /// <summary>Goes on where it was when the object is switched on again.</summary>
    [Authored] public bool KeepsStateOnDisable { get; set; }

    /// <summary>Puts everything back to rest when the animator or its object is switched off.</summary>
    [Authored] public bool WritesDefaultsOnDisable { get; set; }

    internal Pose? Pose { get; private set; }

    /// <summary>The hash of a state's or parameter's name, for callers that set it often.</summary>
    public static int HashOf(string name)
    {
        uint hash = 2166136261;
        foreach (char c in name) hash = (hash ^ c) * 16777619;
        return (int)hash;
    }

    public override void OnEnable()
    {
        base.OnEnable();
        GetReady();
    }

    public override void OnDisable()
    {
        base.OnDisable();
        if (WritesDefaultsOnDisable) WriteDefaults();

        // An animator that is only switched off itself, as while a tween moves the same things, goes on where it was.
        if (!Owner.IsActive && !KeepsStateOnDisable) Restart();
    }

    /// <summary>Puts everything that the clips move back to where it was at first.</summary>
    public void WriteDefaults()
    {
        if (Pose == null) return;
        Pose.Begin(atRest: true);
        Pose.Write();
    }

    /// <summary>Starts over with everything at rest, and takes over changes of the objects below.</summary>
    public void Rebind()
    {
        WriteDefaults();
        if (Pose != null && Pose.IsComplete) Pose.CaptureRestPose();
        else Pose = null;
        Restart();
        HasJustBegun = true;
    }

    void ISelfCheck.FindMistakes(Action<string> report)
    {
        if (m_controller != null) _ = new Pose(m_controller.Clips, Owner, report);
    }

    public bool HasState(string name) => m_controller != null && m_controller.Find(HashOf(name)) != null;

    /// <summary>Goes to the start of a state at once.</summary>
    public void Play(string state) => Play(HashOf(state), state);

    /// <inheritdoc cref="Play(string)"/>
    public void Play(int stateHash) => Play(stateHash, null);

    public AnimatorStateInfo GetState()
    {
        EnsureMachine();
        if (m_machine?.State is not { } state) return default;
        return new AnimatorStateInfo(state.Hash, (float)m_machine.Progress, state.Length);
    }

    public bool HasParameter(string name) => m_controller != null && m_controller.IndexOf(HashOf(name)) >= 0;

    public void SetTrigger(string name) => Set(HashOf(name), 1, name);

    public void SetTrigger(int hash) => Set(hash, 1);

    public void ResetTrigger(string name) => Set(HashOf(name), 0, name);

    public void ResetTrigger(int hash) => Set(hash, 0);

    public void SetBool(string name, bool value) => Set(HashOf(name), value ? 1 : 0, name);

    public void SetInteger(string name, int value) => Set(HashOf(name), value, name);

    public void SetFloat(string name, float value) => Set(HashOf(name), value, name);

    internal void Note(AnimatorState state, bool hasEntered)
    {
        if (state.Behaviours.Count > 0) m_news.Enqueue((state, hasEntered));
    }

    private protected override void Play(float seconds)
    {
        if (m_controller == null) return;
        GetReady();
        m_machine!.Advance(seconds * Math.Max(Speed, 0), m_parameters, m_events);
        Pose!.Begin(atRest: true);
        m_machine.Mix(Pose);
        Pose.Write();
        RaiseEvents();
    }

    /// <summary>The members' values at the first activation become the rest pose.</summary>
    void GetReady()
    {
        if (m_controller == null) return;
        EnsureMachine();
        if (Pose != null) return;
        Pose = new Pose(m_controller.Clips, Owner);
        m_machine!.Bind(Pose);
    }

    /// <summary>Parameters and states can be set before the object is first switched on.</summary>
    void EnsureMachine()
    {
        if (m_machine != null || m_controller == null) return;
        m_parameters = new double[m_controller.Parameters.Count];
        m_machine = new StateMachine(this, m_controller);
        Restart();
    }

    void Restart()
    {
        m_news.Clear();
        Array.Clear(m_parameters);
        m_machine?.Restart();
    }

    void Forget()
    {
        WriteDefaults();
        Pose = null;
        m_machine = null;
    }

    void Play(int hash, string? name)
    {
        ThrowIfDead();
        EnsureMachine();
        if (m_controller == null || m_controller.Find(hash) is not { } state)
        {
            EngineLog.Warning($"The animator of {Owner.Name} has no state {name ?? hash.ToString()}.", this);
            return;
        }

        m_machine!.Start(state, 0);
        HasJustBegun = true;
    }

    /// <summary>
    /// Runs after the pose is written, as listeners may do anything: play another state, or destroy the object.
    /// </summary>
    void RaiseEvents()
    {
        while (m_news.TryDequeue(out var news))
        {
            foreach (var behaviour in news.State.Behaviours)
            {
                try
                {
                    if (news.HasEntered) behaviour.OnStateEnter(this, news.State);
                    else behaviour.OnStateExit(this, news.State);
                }
                catch (Exception e)
                {
                    string method = news.HasEntered ? nameof(StateBehaviour.OnStateEnter) : nameof(StateBehaviour.OnStateExit);
                    EngineLog.CallbackFailed(behaviour, method, e);
                }
            }
        }

        ClipEvent.DispatchAll(m_events, this);
    }

    void Set(int hash, double value, string? name = null)
    {
        ThrowIfDead();
        EnsureMachine();
        int index = m_controller != null ? m_controller.IndexOf(hash) : -1;
        if (index >= 0) m_parameters[index] = value;
        else EngineLog.Warning($"The animator of {Owner.Name} has no parameter {name ?? hash.ToString()}.", this);
    }
}

/// <summary>Which state an animator is in. While one state fades into another, it is the new one.</summary>
/// <param name="NameHash">See <see cref="Animator.HashOf"/>; 0 if there is no state.</param>
/// <param name="NormalizedTime">Progress in loops: 0.5 is the middle of the first, 2.5 that of the third.</param>
/// <param name="Length">In seconds, at normal speed.</param>
public readonly record struct AnimatorStateInfo(int NameHash, float NormalizedTime, float Length);
