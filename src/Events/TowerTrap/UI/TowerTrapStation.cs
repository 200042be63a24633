using System.Numerics;
using Engine.Animation;
using Engine.Drawing;

namespace Core.LiveOps.TowerTrap;

/// <summary>
/// A ledge of the tower, or its top: the spots where the crowd stands, and the art that shakes and breaks under it.
/// </summary>
public sealed class TowerTrapStation : Component
{
    const string ShakeTrigger = "shake", BreakTrigger = "break";

    /// <summary>The ledge has given way once its far end is so far below the highest point of its break.</summary>
    const float GiveWayDrop = 10;

    [Authored] SceneObject m_visuals = null!;

    /// <summary>Holds the spots where players stand, this player's first.</summary>
    [Authored] SceneObject m_spots = null!;
    [Authored] Animator? m_animator;
    [Authored] List<ParticleSystem> m_breakEffects = [];
    [Authored] List<SceneObject> m_hideWhenReached = [];

    /// <summary>The far end of the ledge, as a part of its animated art.</summary>
    [Authored] SceneObject? m_swayFollow;

    /// <summary>The end at the wall. With it, spots sink the more the farther out they stand.</summary>
    [Authored] SceneObject? m_breakFollowNear;

    Snapshot? m_swayStart, m_breakStart;
    float m_swayPeakY;

    /// <summary>Seconds for which a breaking ledge still holds its avatars; with 0, until it gives way.</summary>
    [Authored] public float LetGoAfter { get; private set; }

    /// <summary>The station has played its break, whose end it shows until it is switched off.</summary>
    public bool IsBroken { get; private set; }

    public int SpotCount => m_spots.ChildCount;

    public bool HasGivenWay { get; private set; }

    Vector2 FollowPoint => PointOf(m_swayFollow!);

    Vector2 NearPoint => m_breakFollowNear != null ? PointOf(m_breakFollowNear) : FollowPoint;

    float FollowAngle
    {
        get
        {
            var right = m_spots.VectorToLocal(m_swayFollow!.VectorToWorld(Vector3.UnitX));
            return MathF.Atan2(right.Y, right.X);
        }
    }

    public override void OnDisable()
    {
        IsBroken = false;
        EndSway();
        StopBreakEffects();
    }

    public SceneObject Spot(int index) => m_spots.Child(index);

    /// <summary>Spots that stand lower are drawn in front.</summary>
    public int DepthRank(int index) =>
        Enumerable.Range(0, SpotCount).OrderByDescending(spot => Spot(spot).LocalPosition.Y).ToList().IndexOf(index);

    public void SetMirrored(bool isMirrored) => m_visuals.LocalScale = new Vector3(isMirrored ? -1 : 1, 1, 1);

    public void SetReached(bool isReached) => m_hideWhenReached.ForEach(cover => cover.SetActive(!isReached));

    /// <returns>False if it has no such animation.</returns>
    public bool Shake() => Trigger(ShakeTrigger);

    /// <inheritdoc cref="Shake"/>
    public bool Break() => IsBroken = Trigger(BreakTrigger);

    public void StopBreakEffects() => m_breakEffects.ForEach(static effect => effect.Stop(clear: true));

    /// <summary>
    /// The spots ride along with the animated art: rigidly while it shakes, and only downwards while it breaks.
    /// </summary>
    public override void OnLateUpdate()
    {
        if (m_swayStart == null) return;
        var (far, near, angle) = (FollowPoint, NearPoint, FollowAngle);
        if (m_breakStart != null)
        {
            m_swayPeakY = MathF.Max(m_swayPeakY, far.Y);
            HasGivenWay |= m_swayPeakY - far.Y >= GiveWayDrop;
        }

        for (int i = 0; i < SpotCount; i++)
        {
            var point = m_breakStart != null && m_breakFollowNear != null
                ? m_breakStart.Sunk(i, near, far) : m_swayStart.Carried(i, far, angle);
            Spot(i).LocalPosition = new Vector3(m_breakStart?.Spots[i].X ?? point.X, point.Y, 0);
        }
    }

    public void BeginSway()
    {
        if (m_swayFollow != null) m_swayStart ??= TakeSnapshot();
    }

    public void FollowUpAndDownOnly()
    {
        if (m_swayStart != null && m_breakStart == null) (m_breakStart, m_swayPeakY) = (TakeSnapshot(), FollowPoint.Y);
    }

    /// <summary>The spots go back to where they rest.</summary>
    public void EndSway()
    {
        foreach (var (index, rest) in (m_swayStart?.Spots ?? []).Index()) Spot(index).LocalPosition = new Vector3(rest, 0);
        (m_swayStart, m_breakStart, HasGivenWay) = (null, null, false);
    }

    bool Trigger(string name)
    {
        if (m_animator == null || !m_animator.IsActiveAndEnabled || !m_animator.HasParameter(name)) return false;
        m_animator.SetTrigger(name);
        m_breakEffects.ForEach(static effect => effect.Play());
        return true;
    }

    Vector2 PointOf(SceneObject part) => m_spots.ToLocal(part.Position).AsVector2();

    Snapshot TakeSnapshot() => new(
        [.. Enumerable.Range(0, SpotCount).Select(index => Spot(index).LocalPosition.AsVector2())], NearPoint,
        FollowPoint, FollowAngle);

    /// <summary>Where spots and ends stood at one moment.</summary>
    sealed record Snapshot(Vector2[] Spots, Vector2 Near, Vector2 Far, float Angle)
    {
        public Vector2 Carried(int spot, Vector2 far, float angle) =>
            far + Vector2.Transform(Spots[spot] - Far, Matrix3x2.CreateRotation(angle - Angle));

        public Vector2 Sunk(int spot, Vector2 near, Vector2 far)
        {
            float share = Vector2.Dot(Far - Near, Spots[spot] - Near) / MathF.Max((Far - Near).LengthSquared(), 1e-6f);
            return Spots[spot] + new Vector2(0, float.Lerp(near.Y - Near.Y, far.Y - Far.Y, Math.Clamp(share, 0, 1)));
        }
    }
}
