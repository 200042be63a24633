using System.Numerics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Cuts a toy into slices, by where its pieces lie.</summary>
public partial class Obstacle
{
    /// <summary>One slice for each cell along the toy's long side. Slices without pieces are left out.</summary>
    List<PierceGroup> BuildPierceGroups(List<SceneObject> pieces)
    {
        var groups = new List<PierceGroup>();
        var toLocal = Owner.WorldToLocal;
        var centers = Bounds.Empty;
        foreach (var piece in pieces)
        {
            if (piece != null) centers = centers.Union(Vector3.Transform(PieceShapes.VisualCentre(piece), toLocal));
        }

        if (centers.IsEmpty) return groups;
        var axis = LongAxis(centers.Size);
        var (low, high) = (float.PositiveInfinity, float.NegativeInfinity);
        foreach (var piece in pieces)
        {
            if (piece != null) ExtendAlong(piece, axis, toLocal, ref low, ref high);
        }

        int sliceCount = Math.Max(1, (int)MathF.Round(LargestExtent));
        var slices = new List<SceneObject>[sliceCount];
        foreach (var piece in pieces)
        {
            if (piece == null) continue;
            float place = Vector3.Dot(Vector3.Transform(PieceShapes.VisualCentre(piece), toLocal), axis);
            int slice = high - low > 1e-4f ? Math.Clamp((int)((place - low) / (high - low) * sliceCount), 0, sliceCount - 1) : 0;
            (slices[slice] ??= []).Add(piece);
        }

        foreach (var slice in slices)
        {
            if (slice != null) groups.Add(new PierceGroup(slice, MeanCentre(slice)));
        }

        return groups;
    }

    /// <summary>How many slices each one lies from the slice that was hit.</summary>
    int[] PierceRippleRings(List<PierceGroup> groups)
    {
        int hit = 0;
        for (int i = 1; i < groups.Count; i++)
        {
            if (Distance(i) < Distance(hit)) hit = i;
        }

        // The groups lie in a row, so their order says how far they are apart.
        var rings = new int[groups.Count];
        for (int i = 0; i < rings.Length; i++) rings[i] = Math.Abs(i - hit);
        return rings;

        float Distance(int i) => Vector3.DistanceSquared(groups[i].Centre, m_pierce.Point);
    }

    /// <summary>The toy's longest axis; y wins a tie.</summary>
    static Vector3 LongAxis(Vector3 size)
    {
        if (size.Y >= size.X && size.Y >= size.Z) return Vector3.UnitY;
        return size.X < size.Z ? Vector3.UnitZ : Vector3.UnitX;
    }

    /// <summary>Extends a range by a piece's extent along an axis of the toy.</summary>
    static void ExtendAlong(SceneObject piece, Vector3 axis, in Matrix4x4 toLocal, ref float low, ref float high)
    {
        var renderer = PieceShapes.RendererOf(piece);
        var bounds = renderer != null && renderer.LocalBounds is { } own
            ? own.Transform(renderer.Owner.LocalToWorld * toLocal)
            : Bounds.Around(Vector3.Transform(piece.Position, toLocal), Vector3.Zero);
        low = MathF.Min(low, Vector3.Dot(bounds.Min, axis));
        high = MathF.Max(high, Vector3.Dot(bounds.Max, axis));
    }

    static Vector3 MeanCentre(List<SceneObject> pieces)
    {
        var sum = Vector3.Zero;
        foreach (var piece in pieces) sum += PieceShapes.VisualCentre(piece);
        return sum / pieces.Count;
    }
}
