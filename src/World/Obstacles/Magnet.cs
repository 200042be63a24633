using System.Numerics;
using Engine.Dynamics;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>
/// Blue and red magnets pull at each other and stick when they touch; what sticks together moves as one body. Whatever ends
/// one of them ends them all.
/// </summary>
public sealed class Magnet : Obstacle
{
    static readonly List<Magnet> s_blueMagnets = new(32), s_redMagnets = new(32);

    [Authored] MagnetColor m_color;

    /// <summary>Without settings the magnet is an ordinary toy.</summary>
    [Authored] MagnetSettings? m_settings;

    /// <summary>Everything that sticks to the root, itself included; empty for the others.</summary>
    readonly List<Magnet> m_members;

    /// <summary>The magnet that carries the body of all that stick together; itself while it is alone.</summary>
    Magnet m_clusterRoot;

    BoxCollider? m_boxCollider;
    int m_registryIndex = -1;

    /// <summary>Half the longest side: the distance at which another magnet touches.</summary>
    float m_contactRadius = 0.5f;

    Snap? m_snap;

    public Magnet() => (m_clusterRoot, m_members) = (this, [this]);

    public override ObstacleType Type => m_color == MagnetColor.Red ? ObstacleType.RedMagnet : ObstacleType.BlueMagnet;

    public Rigidbody? ClusterBody => m_clusterRoot.Body;

    public override bool SinksInSand => false;

    internal Magnet ClusterRoot => m_clusterRoot;

    internal Vector3 HalfExtents =>
        m_boxCollider != null ? m_boxCollider.Size / 2 * Vector3.Abs(Owner.LossyScale) : new Vector3(0.5f);

    List<Magnet> Registry => m_color == MagnetColor.Red ? s_redMagnets : s_blueMagnets;

    bool IsLive => !Completed && !IsFrozenForStageSlide;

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
        base.OnDisable();
    }

    public override void OnPhysicsStep() => PullAndPush();

    public override void OnUpdate() => MoveSnap();

    /// <summary>Every magnet of a shared body gets the contact; only the one that was touched sticks.</summary>
    public override void OnContactBegin(in Contact contact)
    {
        base.OnContactBegin(contact);
        if (!IsLive || contact.Own.Owner.GetAbove<Magnet>() != this) return;
        var other = contact.Other.Owner.GetAbove<Magnet>();
        if (other != null && other.m_color != m_color && other.IsLive) TryStick(other);
    }

    /// <summary>It never floats.</summary>
    public override bool EnterWater(float impactSpeed, bool breakOnImpact, bool detonateExploders)
    {
        Explode(1, -1);
        return false;
    }

    /// <summary>A magnet takes along what sticks to it, and leaves no pieces.</summary>
    protected override void SpawnBroken(float strength, bool burst, bool pierce) => Explode(1, -1);

    private protected override void Remove() => KillCluster();

    /// <summary>Clears and removes all magnets that stick together.</summary>
    public void KillCluster()
    {
        base.Remove();
        foreach (var member in m_clusterRoot.m_members)
        {
            if (member.Completed) continue;
            member.ShowExplosion(-1);
            member.Remove();
        }
    }

    /// <summary>Returns the force between two magnets after falloff, and the direction to the other one.</summary>
    public float FieldForce(Magnet other, float strength, out Vector3 direction)
    {
        direction = Vector3.Zero;
        if (m_settings == null) return 0;
        var way = other.Owner.Position - Owner.Position;
        float distance = way.Length();
        if (distance < 1e-4f || distance > m_settings.FieldRadius) return 0;
        direction = way / distance;
        float touching = m_contactRadius + other.m_contactRadius;
        float gap = (distance - touching) / MathF.Max(m_settings.FieldRadius - touching, 0.001f);
        return m_settings.Falloff(Math.Clamp(gap, 0, 1)) * strength;
    }

    /// <summary>Each pair once: blue ones handle the red ones, and each handles those of its colour that came after it.</summary>
    void PullAndPush()
    {
        if (m_settings == null || Physics.IsSteppedByScript || !IsLive) return;
        var body = ClusterBody;
        if (body == null) return;
        if (m_color == MagnetColor.Blue)
        {
            foreach (var red in s_redMagnets)
            {
                float force = ForceOn(red, body, m_settings.AttractionForce, out var direction);
                if (force > 0) PushPair(body, red, m_settings.ShapePairForce(direction * force));
            }
        }

        if (!m_settings.SameColorRepulsion) return;
        for (int i = m_registryIndex + 1; i < Registry.Count; i++)
        {
            float force = ForceOn(Registry[i], body, m_settings.RepulsionForce, out var direction);
            if (force > 0) PushPair(body, Registry[i], direction * -force);
        }
    }

    /// <summary>Zero between magnets that stick together.</summary>
    float ForceOn(Magnet other, Rigidbody body, float strength, out Vector3 direction)
    {
        direction = Vector3.Zero;
        return other.ClusterBody == null || other.ClusterBody == body || !other.IsLive
            ? 0
            : FieldForce(other, strength, out direction);
    }

    void PushPair(Rigidbody body, Magnet other, Vector3 force)
    {
        m_clusterRoot.Ride.WakeUp();
        other.m_clusterRoot.Ride.WakeUp();
        body.AddForceAt(force, Owner.Position);
        other.ClusterBody!.AddForceAt(-force, other.Owner.Position);
    }

    /// <summary>The smaller group gives up its body, and snaps flush onto the piece that it touched.</summary>
    void TryStick(Magnet other)
    {
        Magnet mine = m_clusterRoot, theirs = other.m_clusterRoot;
        if (mine == theirs || mine.Body == null || theirs.Body == null) return;
        int difference = mine.m_members.Count - theirs.m_members.Count;
        bool iMove = difference < 0 || (difference == 0 && theirs.Owner.InstanceId < mine.Owner.InstanceId);
        if (iMove) Join(mine, this, theirs, other);
        else Join(theirs, other, mine, this);
        if (m_settings != null) m_settings.SnapFeedback?.Play();
    }

    /// <param name="mover">The root of the group that gives up its body.</param>
    /// <param name="moverPiece">Its magnet that touched.</param>
    /// <param name="keeper">The root of the other group.</param>
    /// <param name="targetPiece">The magnet that was touched.</param>
    static void Join(Magnet mover, Magnet moverPiece, Magnet keeper, Magnet targetPiece)
    {
        MergeBodies(mover.Body!, keeper.Body!);
        mover.LeaveNeighbours();
        mover.Owner.SetParent(targetPiece.Owner);
        foreach (var member in mover.m_members) member.m_clusterRoot = keeper;
        keeper.m_members.AddRange(mover.m_members);
        mover.m_members.Clear();

        var (position, rotation) = MagnetSnapping.FindPose(moverPiece, targetPiece, keeper);
        var turn = rotation * Quaternion.Inverse(moverPiece.Owner.Rotation);
        position += Vector3.Transform(mover.Owner.Position - moverPiece.Owner.Position, turn);
        rotation = turn * mover.Owner.Rotation;
        mover.BeginSnap(targetPiece.Owner.ToLocal(position), Quaternion.Inverse(targetPiece.Owner.Rotation) * rotation);
    }

    /// <summary>Conserves momentum.</summary>
    static void MergeBodies(Rigidbody mover, Rigidbody keeper)
    {
        float mass = mover.Mass + keeper.Mass;
        var velocity = (mover.Velocity * mover.Mass + keeper.Velocity * keeper.Mass) / mass;
        mover.Destroy();
        keeper.Mass = mass;
        keeper.Velocity = velocity;
    }

    void BeginSnap(Vector3 position, Quaternion rotation) =>
        m_snap = new Snap(Owner.LocalPosition, Owner.LocalRotation, position, rotation, 0);

    void MoveSnap()
    {
        if (m_snap is not { } snap) return;
        float elapsed = snap.Elapsed + Time.Delta, duration = m_settings != null ? m_settings.SnapDuration : 0.07f;
        float time = duration > 0 ? Math.Clamp(elapsed / duration, 0, 1) : 1;
        float share = m_settings != null ? m_settings.SnapEase(time) : time;
        Owner.LocalPosition = Vector3.Lerp(snap.FromPosition, snap.ToPosition, share);
        Owner.LocalRotation = Quaternion.Slerp(snap.FromRotation, snap.ToRotation, share);
        m_snap = time < 1 ? snap with { Elapsed = elapsed } : null;
    }

    /// <summary>A snap in progress, in the local space of the magnet that was touched.</summary>
    readonly record struct Snap(
        Vector3 FromPosition, Quaternion FromRotation, Vector3 ToPosition, Quaternion ToRotation, float Elapsed);
}

public enum MagnetColor
{
    Blue = 0,
    Red = 1,
}
