using System.Numerics;
using Engine.Loop;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>
/// Blue and red magnets pull at each other and stick when they touch; what sticks together moves as one body. Whatever ends
/// one of them ends them all.
/// </summary>
public sealed partial class Magnet : Obstacle
{
    static readonly List<Magnet> s_blueMagnets = new(32), s_redMagnets = new(32);

    [Authored] MagnetColor m_color;

    /// <summary>Without settings the magnet is an ordinary toy.</summary>
    [Authored] MagnetSettings? m_settings;

    /// <summary>Everything that sticks to the root, itself included; empty for the others.</summary>
    readonly List<Magnet> m_members = [];

    /// <summary>The magnet that carries the body of all that stick together; itself while it is alone.</summary>
    Magnet? m_clusterRoot;

    BoxCollider? m_boxCollider;
    int m_registryIndex = -1;

    static Magnet() => FreshStart.Add(static () =>
    {
        s_blueMagnets.Clear();
        s_redMagnets.Clear();
    });

    public override ObstacleType Type => m_color == MagnetColor.Red ? ObstacleType.RedMagnet : ObstacleType.BlueMagnet;

    public Rigidbody? ClusterBody => m_clusterRoot != null ? m_clusterRoot.Body : null;

    public override bool SinksInSand => false;

    internal Magnet? ClusterRoot => m_clusterRoot;

    internal Vector3 HalfExtents =>
        m_boxCollider != null ? m_boxCollider.Size / 2 * Vector3.Abs(Owner.LossyScale) : new Vector3(0.5f);

    List<Magnet> Registry => m_color == MagnetColor.Red ? s_redMagnets : s_blueMagnets;

    public override void OnCreate()
    {
        base.OnCreate();
        m_boxCollider = Get<BoxCollider>();
        var half = HalfExtents;
        m_contactRadius = MathF.Max(half.X, MathF.Max(half.Y, half.Z));
    }

    public override void OnEnable()
    {
        base.OnEnable();
        m_clusterRoot = this;
        m_members.Clear();
        m_members.Add(this);
        m_snap = null;
        m_registryIndex = Registry.Count;
        Registry.Add(this);
    }

    public override void OnDisable()
    {
        var registry = Registry;
        var last = registry[^1];
        registry[m_registryIndex] = last;
        last.m_registryIndex = m_registryIndex;
        registry.RemoveAt(registry.Count - 1);
        m_registryIndex = -1;
        m_clusterRoot = null;
        m_snap = null;
        m_members.Clear();
        base.OnDisable();
    }

    public override void OnPhysicsStep() => PullAndPush();

    public override void OnUpdate() => MoveSnap();

    /// <summary>Every magnet of a shared body gets the contact; only the one that was touched sticks.</summary>
    public override void OnContactBegin(in Contact contact)
    {
        base.OnContactBegin(contact);
        if (Completed || contact.Own.Owner.GetAbove<Magnet>() != this) return;
        var other = contact.Other.Owner.GetAbove<Magnet>();
        if (other != null && other.m_color != m_color && !other.Completed) TryStick(other);
    }

    public override void Explode(float strength, float impactSpeed)
    {
        if (!IsFrozenForStageSlide) KillCluster();
    }

    public override void FallOff() => KillCluster();

    public override bool EnterWater(float impactSpeed, bool breakOnImpact, bool detonateExploders)
    {
        KillCluster();
        return false;
    }

    protected override void SpawnBroken(float strength, bool burst, bool pierce) => KillCluster();

    void KillCluster()
    {
        var root = m_clusterRoot != null ? m_clusterRoot : this;
        if (Common != null) Common.ExplodeFeedback?.Play();
        if (root.m_members.Count == 0) Complete();
        foreach (var member in root.m_members.ToArray())
        {
            if (member == null) continue;
            member.ShowExplosion(-1);
            member.Complete();
        }

        foreach (var collider in root.Owner.GetAllBelow<Collider>(includeInactive: true)) collider.Enabled = false;
        root.Owner.Destroy();
    }
}
