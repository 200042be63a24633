using System.Numerics;
using Engine.Loop;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Two magnets touch: the smaller group gives up its body, and snaps flush onto the piece that it touched.</summary>
public sealed partial class Magnet
{
    Snap? m_snap;

    void TryStick(Magnet other)
    {
        Magnet? mine = m_clusterRoot, theirs = other.m_clusterRoot;
        if (mine == null || theirs == null || mine == theirs || mine.Body == null || theirs.Body == null) return;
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
