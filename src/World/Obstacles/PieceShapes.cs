using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Positions pieces by their visible meshes, which may be offset from their objects.</summary>
static class PieceShapes
{
    /// <summary>The renderer on the piece or on a child, where it can shrink without the collider.</summary>
    public static MeshRenderer? RendererOf(SceneObject piece) => piece.GetBelow<MeshRenderer>(includeInactive: true);

    public static Vector3 VisualCentre(SceneObject piece)
    {
        var renderer = RendererOf(piece);
        return renderer != null ? renderer.Bounds.Center : piece.Position;
    }

    public static void ScaleAboutVisualCentre(SceneObject piece, float factor)
    {
        var center = VisualCentre(piece);
        piece.LocalScale *= factor;
        piece.Position += center - VisualCentre(piece);
    }

    public static void RotateAboutVisualCentre(SceneObject piece, Quaternion turn)
    {
        var center = VisualCentre(piece);
        piece.Rotation = turn * piece.Rotation;
        piece.Position += center - VisualCentre(piece);
    }

    /// <param name="amount">From 0, no rotation, to 1, any rotation.</param>
    public static Quaternion RandomTumble(float amount)
    {
        float most = 180 * Math.Clamp(amount, 0, 1);
        return Angles.FromEuler(Rng.Shared.Range(-most, most), Rng.Shared.Range(-most, most), Rng.Shared.Range(-most, most));
    }

    /// <summary>A uniformly random direction at most that many degrees off the axis.</summary>
    public static Vector3 RandomInCone(Vector3 axis, float halfAngle)
    {
        if (halfAngle >= 180) return Rng.Shared.OnSphere();
        float cosine = Rng.Shared.Range(MathF.Cos(halfAngle * Angles.ToRadians), 1f), turn = Rng.Shared.Range(0, MathF.Tau);
        var side = Vector3.Normalize(Vector3.Cross(axis, MathF.Abs(axis.Y) < 0.99f ? Vector3.UnitY : Vector3.UnitX));
        var other = Vector3.Cross(axis, side);
        return axis * cosine + (side * MathF.Cos(turn) + other * MathF.Sin(turn)) * MathF.Sqrt(1 - cosine * cosine);
    }
}
