using System.Numerics;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// A rocket doesn't burst a toy: it bores through, and the toy comes apart in slices across its long side, beginning where
/// it was hit.
/// </summary>
sealed class PierceRipple
{
    const float LeastDebrisMass = 0.01f;

    readonly Obstacle m_toy;
    readonly ObstacleCommon m_common;

    /// <summary>What the pieces take along of the toy's own velocity.</summary>
    readonly Vector3 m_inherited;

    readonly List<SceneObject> m_pieces;

    public PierceRipple(Obstacle toy, ObstacleCommon common, in PierceHit hit, Vector3 inherited)
    {
        (m_toy, m_common, Hit, m_inherited) = (toy, common, hit, inherited);
        (Root, m_pieces) = (common.BrokenPiecesRoot!, common.BrokenPieces);
        if (common.PierceBrokenPiecesRoot != null && common.PierceBrokenPieces.Count > 0)
            (Root, m_pieces) = (common.PierceBrokenPiecesRoot, common.PierceBrokenPieces);
        Debris = [.. m_pieces];
    }

    public PierceHit Hit { get; }

    /// <summary>Holds the pieces.</summary>
    public SceneObject Root { get; }

    /// <summary>All pieces, with the copies that were made of them.</summary>
    public List<SceneObject> Debris { get; }

    /// <summary>Seconds from the first slice to the last.</summary>
    public float Duration { get; private set; }

    public bool IsRunning { get; private set; }

    /// <summary>Until they come loose, the pieces take the place of the toy's own body.</summary>
    public void StandIn()
    {
        foreach (var piece in m_pieces)
        {
            if (piece == null) continue;
            var body = piece.Get<Rigidbody>();
            if (body != null) body.IsKinematic = true;
            SetPieceLayer(piece, Obstacle.ObstacleLayer);
        }
    }

    public async Promise PlayAsync()
    {
        var slices = CutSlices();
        if (slices.Count == 0) return;
        int[] rings = RingsOf(slices);
        int lastRing = rings.Max();
        Duration = MathF.Min(Hit.StepDelay * lastRing, Hit.MaxRippleDuration);
        IsRunning = true;
        double start = Time.Now;
        for (int ring = 0; ring <= lastRing; ring++)
        {
            while (Time.Now < start + TimeOf(ring, lastRing))
            {
                await Promise.Yield();
                if (m_toy == null) return;
            }

            for (int i = 0; i < rings.Length; i++)
            {
                if (rings[i] == ring) Release(slices[i]);
            }
        }

        IsRunning = false;
    }

    float TimeOf(int ring, int lastRing) =>
        ring < 1 || lastRing < 1 || Duration <= 0 ? 0 : MathF.Pow((float)ring / lastRing, Hit.RippleEase) * Duration;

    void Release(in Slice slice)
    {
        int layer = Layers.Find("BrokenPieces");
        var kicks = new List<PieceKick>();
        foreach (var piece in Multiply(slice.Pieces))
        {
            if (piece == null) continue;
            SetPieceLayer(piece, layer);
            foreach (var collider in piece.GetAllBelow<Collider>()) Physics.ApplyLayer(collider);
            if (!Mathx.Approximately(Hit.DebrisScale, 1)) PieceShapes.ScaleAboutVisualCentre(piece, Hit.DebrisScale);
            if (Hit.DebrisRotation > 0)
                PieceShapes.RotateAboutVisualCentre(piece, PieceShapes.RandomTumble(Hit.DebrisRotation));
            var body = piece.Get<Rigidbody>();
            if (body == null) continue;
            body.IsKinematic = false;
            kicks.Add(new PieceKick(body, KickOf(body), m_common.RandomBreakSpin()));
        }

        var (effect, facing, center) = (Hit.ImpactVfx, Hit.ImpactFacing, slice.Centre);
        Action? showImpact = effect != null ? () => Vfx.SpawnTransientFull(effect, center, facing) : null;
        var settings = ObstacleBreakSettings.Current;
        if (kicks.Count == 0) showImpact?.Invoke();
        else
            BrokenPieceBurst.Schedule(
                Root, [.. kicks], m_inherited, settings.BurstDelaySteps, settings.BurstRampSteps, showImpact);
    }

    /// <summary>The pieces, and as many copies of each as the rocket wants.</summary>
    List<SceneObject> Multiply(List<SceneObject> pieces)
    {
        if (Hit.DebrisMultiplier < 2) return pieces;
        var all = new List<SceneObject>(pieces.Count * Hit.DebrisMultiplier);
        foreach (var piece in pieces)
        {
            if (piece == null) continue;
            all.Add(piece);
            for (int i = 1; i < Hit.DebrisMultiplier; i++)
            {
                var copy = piece.Clone(piece.Parent);
                if (Hit.DebrisSpread > 0) copy.Position += Rng.Shared.InSphere() * Hit.DebrisSpread;
                all.Add(copy);
                Debris.Add(copy);
            }
        }

        return all;
    }

    /// <summary>What the push adds to the inherited velocity.</summary>
    Vector3 KickOf(Rigidbody body)
    {
        var impulse = Hit.DebrisImpulse;
        bool isPushed = impulse.LengthSquared() > 1e-4f, isCarried = m_inherited.LengthSquared() > 1e-4f;
        if (!isPushed && Hit.DebrisSpreadAngle <= 0) return Vector3.Zero;
        var direction = isPushed ? Vector3.Normalize(impulse) : isCarried ? Vector3.Normalize(m_inherited) : Vector3.UnitY;
        var carry = Vector3.Zero;
        if (Hit.DebrisSpreadAngle > 0)
        {
            direction = PieceShapes.RandomInCone(direction, Hit.DebrisSpreadAngle);
            carry = m_inherited.Length() * direction - m_inherited;
        }

        return carry + impulse.Length() / MathF.Max(body.Mass, LeastDebrisMass) * direction;
    }

    static void SetPieceLayer(SceneObject piece, int layer)
    {
        piece.Layer = layer;
        foreach (var child in piece.Children) SetPieceLayer(child, layer);
    }

    /// <summary>One slice for each cell along the toy's long side. Slices without pieces are left out.</summary>
    List<Slice> CutSlices()
    {
        var cut = new List<Slice>();
        var toLocal = m_toy.Owner.WorldToLocal;
        var centers = Bounds.Empty;
        foreach (var piece in m_pieces)
        {
            if (piece != null) centers = centers.Union(Vector3.Transform(PieceShapes.VisualCentre(piece), toLocal));
        }

        if (centers.IsEmpty) return cut;
        var axis = LongAxis(centers.Size);
        var (low, high) = (float.PositiveInfinity, float.NegativeInfinity);
        foreach (var piece in m_pieces)
        {
            if (piece != null) ExtendAlong(piece, axis, toLocal, ref low, ref high);
        }

        int sliceCount = Math.Max(1, (int)MathF.Round(m_toy.LargestExtent));
        var slices = new List<SceneObject>[sliceCount];
        foreach (var piece in m_pieces)
        {
            if (piece == null) continue;
            float place = Vector3.Dot(Vector3.Transform(PieceShapes.VisualCentre(piece), toLocal), axis);
            int slice = high - low > 1e-4f ? Math.Clamp((int)((place - low) / (high - low) * sliceCount), 0, sliceCount - 1) : 0;
            (slices[slice] ??= []).Add(piece);
        }

        foreach (var slice in slices)
        {
            if (slice != null) cut.Add(new Slice(slice, MeanCentre(slice)));
        }

        return cut;
    }

    /// <summary>How many slices each one lies from the slice that was hit.</summary>
    int[] RingsOf(List<Slice> slices)
    {
        int hit = 0;
        for (int i = 1; i < slices.Count; i++)
        {
            if (Distance(i) < Distance(hit)) hit = i;
        }

        // The slices lie in a row, so their order says how far they are apart.
        var rings = new int[slices.Count];
        for (int i = 0; i < rings.Length; i++) rings[i] = Math.Abs(i - hit);
        return rings;

        float Distance(int i) => Vector3.DistanceSquared(slices[i].Centre, Hit.Point);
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

    /// <summary>The pieces of one slice of a toy, and their middle in the world.</summary>
    readonly record struct Slice(List<SceneObject> Pieces, Vector3 Centre);
}
