using Engine.Content;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>
/// Runs the state machine of an <see cref="AnimatorController"/> on its object and its descendants. Members that the current
/// state doesn't animate keep their rest values. Deactivating and reactivating the object restarts it.
/// </summary>
public sealed partial class Animator : AnimationPlayer, ISelfCheck
{
    AnimatorController? m_controller;
    RunningLayer[] m_layers = [];

    [Authored]
    public AnimatorController? Controller
    {
        get => m_controller;
        set
        {
            if (ReferenceEquals(m_controller, value)) return;
            Forget();
            m_controller = value;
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

    private protected override void Play(float seconds)
    {
        if (m_controller == null) return;
        GetReady();
        foreach (var layer in m_layers) layer.Advance(seconds * Math.Max(Speed, 0), m_controller, m_parameters, m_events);
        Pose!.Begin(atRest: true);
        foreach (var layer in m_layers) layer.Mix(Pose);
        Pose.Write();
        RaiseEvents();
    }

    void ISelfCheck.FindMistakes(Action<string> report)
    {
        if (m_controller != null) _ = new Pose(m_controller.Clips, new SceneTargets(Owner), report);
    }

    /// <summary>The members' values at the first activation become the rest pose.</summary>
    void GetReady()
    {
        if (m_controller == null) return;
        EnsureLayers();
        if (Pose != null) return;
        Pose = new Pose(m_controller.Clips, new SceneTargets(Owner));
        foreach (var layer in m_layers) layer.Bind(Pose);
    }

    /// <summary>Parameters and states can be set before the object is first switched on.</summary>
    void EnsureLayers()
    {
        if (m_layers.Length > 0 || m_controller == null) return;
        m_parameters = new double[m_controller.Parameters.Count];
        m_layers = [.. m_controller.Layers.Select((layer, i) => new RunningLayer(this, layer, i))];
        Restart();
    }

    void Restart()
    {
        m_news.Clear();
        Array.Clear(m_parameters);
        foreach (var layer in m_layers) layer.Restart();
    }

    void Forget()
    {
        WriteDefaults();
        Pose = null;
        m_layers = [];
    }
}
