using System.Numerics;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>Keeps the height field equal to the sum of its stamps: a changed stamp is subtracted and added again.</summary>
public sealed partial class SandTerrain
{
    const float FollowMoveEpsilon = 0.002f, MinRadius = 0.05f;

    /// <summary>A fading stamp is applied anew only when it has changed by this height.</summary>
    [Authored] float m_minHeightStep = 0.003f;

    [Authored] float m_craterLip = 0.45f;

    readonly List<Stamp> m_stamps = new(32), m_baked = new(256);

    /// <summary>A pit with a raised rim. After its lifetime it fades; with one of 0 it stays until the level ends.</summary>
    public Stamp AddCrater(
        Vector3 center, Vector3 right, Vector3 forward, Vector2 radii, float depth, float fadeIn, float lifetime, float fadeOut)
    {
        var stamp = NewStamp(Profile.Crater, center, right, forward, radii, depth, fadeIn);
        if (lifetime > 0) (stamp.ReleaseAt, stamp.FadeOut) = (Time.Now + lifetime, MathF.Max(fadeOut, 0));
        return stamp;
    }

    /// <summary>A round heap, which goes along with an object if one is given.</summary>
    public Stamp AddMound(Vector3 center, Vector2 radii, float height, SceneObject? follow, float fadeIn)
    {
        var stamp = NewStamp(Profile.Mound, center, Vector3.UnitX, Vector3.UnitZ, radii, height, fadeIn);
        if (follow != null) (stamp.Follow, stamp.Offset) = (follow, FromAbove(center - follow.Position));
        return stamp;
    }

    public void Release(Stamp? stamp, float fadeOut)
    {
        if (stamp == null || stamp.Dead || stamp.ReleaseAt <= Time.Now) return;
        (stamp.ReleaseAt, stamp.FadeOut) = (Time.Now, MathF.Max(fadeOut, 0));
        if (stamp.Baked) Unbake(m_baked.IndexOf(stamp));
    }

    /// <summary>Smooths all craters and ruts away, for the next level.</summary>
    public void ClearTransient()
    {
        for (int i = m_baked.Count - 1; i >= 0; i--)
        {
            if (m_baked[i].Transient) Unbake(i);
        }

        foreach (var stamp in m_stamps)
        {
            if (stamp.Transient) (stamp.ReleaseAt, stamp.FadeOut) = (Time.Now, 0);
        }

        ForgetRuts();
    }

    static Vector2 FromAbove(Vector3 vector) => new(vector.X, vector.Z);

    Stamp NewStamp(Profile profile, Vector3 center, Vector3 right, Vector3 forward, Vector2 radii, float amplitude, float fadeIn)
    {
        bool hasAxes = FromAbove(right).LengthSquared() >= 1e-6f && FromAbove(forward).LengthSquared() >= 1e-6f;
        var stamp = new Stamp
        {
            Profile = profile,
            Center = FromAbove(center),
            Right = hasAxes ? Vector2.Normalize(FromAbove(right)) : Vector2.UnitX,
            Forward = hasAxes ? Vector2.Normalize(FromAbove(forward)) : Vector2.UnitY,
            Radii = Vector2.Max(radii, new Vector2(MinRadius)),
            Amplitude = amplitude,
            Lip = profile == Profile.Rut ? m_rutLip : m_craterLip,
            BornAt = Time.Now,
            FadeIn = MathF.Max(fadeIn, 0),
        };
        m_stamps.Add(stamp);
        return stamp;
    }

    void Rebuild(double now)
    {
        for (int i = m_stamps.Count - 1; i >= 0; i--)
        {
            var stamp = m_stamps[i];
            if (stamp.Follow != null) stamp.Center = FromAbove(stamp.Follow.Position) + stamp.Offset;
            float strength = stamp.StrengthAt(now);
            stamp.Dead = now >= stamp.ReleaseAt && strength <= 0;
            if (HasChanged(stamp, strength)) Apply(stamp, strength);
            stamp.Baked = stamp.Follow == null && double.IsPositiveInfinity(stamp.ReleaseAt) && stamp.Applied.Strength >= 1;
            if (stamp.Baked) m_baked.Add(stamp);
            if (stamp.Baked || stamp.Dead) RemoveBySwap(m_stamps, i);
        }

        ResurfaceDirty();
    }

    bool HasChanged(Stamp stamp, float strength)
    {
        var (center, applied, _) = stamp.Applied;
        return stamp.Dead || applied < 0 || (strength >= 1 && applied < 1)
            || Vector2.Distance(center, stamp.Center) > FollowMoveEpsilon
            || MathF.Abs((strength - applied) * stamp.Amplitude) >= MathF.Max(m_minHeightStep, 1e-7f);
    }

    void Apply(Stamp stamp, float strength)
    {
        var old = stamp.Applied;
        var cells = stamp.Dead ? default : CellsOf(stamp);
        var dirty = default(CellRect);
        if (old.Strength > 0) dirty = Accumulate(stamp, old.Center, old.Cells, -old.Strength);
        if (strength > 0) dirty = dirty.Union(Accumulate(stamp, stamp.Center, cells, strength));
        if (!dirty.IsEmpty) m_dirty.Add(dirty);
        stamp.Applied = (stamp.Center, strength, cells);
    }

    CellRect Accumulate(Stamp stamp, Vector2 center, in CellRect cells, float strength)
    {
        float scale = strength * stamp.Amplitude;
        for (int z = cells.Z0; z < cells.Z1; z++)
        {
            for (int x = cells.X0; x < cells.X1; x++)
                m_raw[z * m_xs.Length + x] += scale * stamp.ShapeAt(new Vector2(m_xs[x], m_zs[z]) - center);
        }

        return cells;
    }

    CellRect CellsOf(Stamp stamp)
    {
        const float Slack = 0.0001f;
        var (min, max) = stamp.Reach();
        return new CellRect(
            First(m_xs, min.X - Slack), First(m_zs, min.Y - Slack), First(m_xs, max.X + Slack), First(m_zs, max.Y + Slack));
    }

    /// <summary>Index of the first grid line at or beyond a coordinate.</summary>
    static int First(float[] lines, float place) => Array.BinarySearch(lines, place) is var index && index < 0 ? ~index : index;

    void Unbake(int index)
    {
        m_baked[index].Baked = false;
        m_stamps.Add(m_baked[index]);
        RemoveBySwap(m_baked, index);
    }

    /// <summary>Called after the height field was reset.</summary>
    void ReapplyStamps()
    {
        while (m_baked.Count > 0) Unbake(m_baked.Count - 1);
        foreach (var stamp in m_stamps) stamp.Applied = (default, -1, default);
    }

    void ForgetStamps()
    {
        ReapplyStamps();
        foreach (var stamp in m_stamps) stamp.Dead = true;
        m_stamps.Clear();
        m_poleMounds.Clear();
        ForgetRuts();
    }

    static void RemoveBySwap(List<Stamp> stamps, int index)
    {
        stamps[index] = stamps[^1];
        stamps.RemoveAt(stamps.Count - 1);
    }
}
