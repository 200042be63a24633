using System.Numerics;
using Engine.Loop;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>
/// What toys stand on. It can turn, and go to and fro along each of its axes; bodies on it read its velocity.
/// </summary>
public partial class Platform : Entity
{
    static readonly Dictionary<Rigidbody, Platform> s_byRigidbody = [];
    static readonly List<Platform> s_alive = new(4);

    /// <summary>What moves, within the platform's tree. Without it the platform stands still.</summary>
    [Authored] Rigidbody? m_rb;

    static Platform() => FreshStart.Add(static () =>
    {
        s_byRigidbody.Clear();
        s_alive.Clear();
    });

    /// <summary>All enabled platforms.</summary>
    public static IReadOnlyList<Platform> Alive => s_alive;

    public static bool FromRigidbody(Rigidbody? body, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out Platform? platform)
    {
        platform = null;
        return body != null && s_byRigidbody.TryGetValue(body, out platform);
    }

    /// <summary>The object that moves.</summary>
    public SceneObject DrivenTransform => m_rb != null ? m_rb.Owner : Owner;

    /// <summary>The body's physics position, against which a toy's rest on it is judged.</summary>
    public Vector3 FramePosition => m_rb != null ? m_rb.Position : Owner.Position;

    public Quaternion FrameRotation => m_rb != null ? m_rb.Rotation : Owner.Rotation;

    public override void OnEnable()
    {
        if (m_rb != null) s_byRigidbody[m_rb] = this;
        s_alive.Add(this);
        ForgetMotion();
    }

    public override void OnDisable()
    {
        if (!ReferenceEquals(m_rb, null)) s_byRigidbody.Remove(m_rb);
        s_alive.Remove(this);
    }

    public override void OnStart()
    {
        if (m_rb == null) return;
        BeginMotion(m_rb);
        m_poleLength = MeasurePoleLength();
    }

    public override void OnPhysicsStep()
    {
        if (m_rb != null && Animated && !Physics.IsSteppedByScript) Move(m_rb);
    }
}
