using System.Numerics;
using Engine.Dynamics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Finds the place where a magnet sits flush on a face of another one.</summary>
static class MagnetSnapping
{
    /// <summary>The part of a magnet's half size that must be free; a little less than all, so neighbours may touch.</summary>
    const float FreeShare = 0.45f;

    static readonly Collider[] s_overlaps = new Collider[64];

    /// <param name="mover">Keeps its rotation, snapped to the target's faces.</param>
    /// <param name="target">Of its six faces the one nearest to the mover is taken, or the next if something is there.</param>
    /// <param name="root">What sticks to it is not in the way.</param>
    public static (Vector3 Position, Quaternion Rotation) FindPose(Magnet mover, Magnet target, Magnet root)
    {
        var targetTurn = target.Owner.Rotation;
        var snapped = SnapTurn(Quaternion.Inverse(targetTurn) * mover.Owner.Rotation);
        var rotation = targetTurn * snapped;
        Vector3 moverHalf = mover.HalfExtents, targetHalf = target.HalfExtents;
        var moverHalfInTarget = Vector3.Abs(Vector3.Transform(Vector3.UnitX, snapped)) * moverHalf.X
            + Vector3.Abs(Vector3.Transform(Vector3.UnitY, snapped)) * moverHalf.Y
            + Vector3.Abs(Vector3.Transform(Vector3.UnitZ, snapped)) * moverHalf.Z;

        Span<Vector3> axes = stackalloc Vector3[3];
        OrderFaceAxes(target.Owner.ToLocal(mover.Owner.Position), axes);
        foreach (var axis in axes)
        {
            var position = FaceWorldPosition(axis);
            if (!IsBlocked(position, moverHalf, rotation, root)) return (position, rotation);
        }

        return (FaceWorldPosition(axes[0]), rotation);

        Vector3 FaceWorldPosition(Vector3 axis) =>
            target.Owner.Position + Vector3.Transform(
                axis * Vector3.Dot(Vector3.Abs(axis), targetHalf + moverHalfInTarget), targetTurn);
    }

    /// <summary>The nearest rotation that aligns faces with faces.</summary>
    static Quaternion SnapTurn(Quaternion turn)
    {
        var forward = DominantSignedAxis(Vector3.Transform(Vector3.UnitZ, turn));
        var up = Vector3.Transform(Vector3.UnitY, turn);
        up -= forward * Vector3.Dot(up, forward);
        if (up.LengthSquared() >= 1e-6f) up = DominantSignedAxis(up);
        else up = MathF.Abs(forward.Y) < 0.5f ? Vector3.UnitY : Vector3.UnitX;
        return Angles.LookRotation(forward, up);
    }

    static Vector3 DominantSignedAxis(Vector3 value)
    {
        Span<Vector3> axes = stackalloc Vector3[3];
        OrderFaceAxes(value, axes);
        return axes[0];
    }

    /// <summary>
    /// The three axes, signed like the vector and sorted by the size of its components. Ties keep the order x, y, z.
    /// </summary>
    static void OrderFaceAxes(Vector3 value, Span<Vector3> axes)
    {
        var size = Vector3.Abs(value);
        axes[0] = value.X < 0 ? -Vector3.UnitX : Vector3.UnitX;
        axes[1] = value.Y < 0 ? -Vector3.UnitY : Vector3.UnitY;
        axes[2] = value.Z < 0 ? -Vector3.UnitZ : Vector3.UnitZ;
        for (int i = 1; i < axes.Length; i++)
        {
            for (int j = i; j > 0 && Along(axes[j]) > Along(axes[j - 1]); j--) (axes[j], axes[j - 1]) = (axes[j - 1], axes[j]);
        }

        float Along(Vector3 axis) => Vector3.Dot(Vector3.Abs(axis), size);
    }

    static bool IsBlocked(Vector3 position, Vector3 halfExtents, Quaternion rotation, Magnet root)
    {
        int count = Physics.OverlapBox(position, halfExtents * FreeShare, rotation, s_overlaps, Layers.Mask("Obstacle"));
        foreach (var collider in s_overlaps.AsSpan(0, count))
        {
            var magnet = collider.Owner.GetAbove<Magnet>();
            if (magnet == null || magnet.ClusterRoot != root) return true;
        }

        return false;
    }
}
