using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Foam where tables meet the water: rings round poles and legs, and a ring or a wake for what floats.</summary>
sealed class WaterCollars(WaterSurface water)
{
    /// <summary>A hull that goes faster has a wake instead of a ring.</summary>
    const float MovingSpeed = 0.05f;

    readonly Dictionary<Table, PoleCollar> m_rings = [];
    readonly Dictionary<Table, HullCollar> m_hulls = [];
    readonly MeshSection m_section = new();

    public void Sync()
    {
        RemoveGone(m_rings);
        RemoveGone(m_hulls);
        float height = water.FoamHeight;
        for (int i = 0; i < Platform.Alive.Count; i++)
        {
            if (Platform.Alive[i] is not Table { IsActiveAndEnabled: true } table) continue;
            if (table.PoleRoot == null) SyncHullCollar(table, height);
            else if (water.HideTablePoles) table.SetPoleVisible(false);
            else SyncPoleCollar(table, table.PoleRoot, height);
        }
    }

    static void RemoveGone<T>(Dictionary<Table, T> collars) where T : Collar
    {
        foreach (var (table, collar) in collars)
        {
            if (table != null && table.IsActiveAndEnabled) continue;
            collar.End();
            collars.Remove(table!);
        }
    }

    void SyncPoleCollar(Table table, SceneObject pole, float height)
    {
        if (!m_rings.TryGetValue(table, out var collar))
        {
            m_rings[table] = collar = new PoleCollar();
            pole.GetAllBelow(collar.Filters, includeInactive: true);
        }

        if (pole.IsActive)
        {
            if (!Mathx.Approximately(collar.Waterline, water.SurfaceHeight))
                table.EnsurePoleReaches(water.SurfaceHeight - water.PoleSubmersion);
            float signature = 0;
            foreach (var filter in collar.Filters) signature += filter != null ? HeightSignature(filter.Owner) : 0;
            if (collar.Changes(signature, water.SurfaceHeight))
                m_section.FindFeet(collar.Filters, pole, water.SurfaceHeight, collar.Feet);
        }

        int shown = pole.IsActive && water.FloatRingMaterial != null ? collar.Feet.Count : 0;
        while (collar.Rings.Count < shown) collar.Rings.Add(WaterFloatRing.Create(water.Owner, water.FloatRingMaterial!));
        for (int i = 0; i < collar.Rings.Count; i++)
        {
            collar.Rings[i].Owner.SetActive(i < shown);
            if (i >= shown) continue;
            var (center, radius) = collar.Feet[i];
            collar.Rings[i].Sync(
                pole.ToWorld(center) with { Y = height }, 0, new Vector2(2 * radius), round: true, water.FloatRingWidth);
        }
    }

    void SyncHullCollar(Table table, float height)
    {
        if (!m_hulls.TryGetValue(table, out var collar))
        {
            m_hulls[table] = collar = new HullCollar();
            table.GetBodyFilters(collar.Filters);
        }

        var hull = table.DrivenTransform;
        if (collar.Changes(HeightSignature(hull) + 17 * (hull.Rotation.X + hull.Rotation.Z), water.SurfaceHeight))
        {
            collar.Footprint = Bounds.Empty;
            foreach (var point in m_section.Cut(collar.Filters, water.SurfaceHeight))
                collar.Footprint = collar.Footprint.Union(hull.ToLocal(point));
        }

        if (collar.Footprint.IsEmpty)
        {
            collar.HideRing();
            return;
        }

        var center = hull.ToWorld(collar.Footprint.Center) with { Y = height };
        var size = new Vector2(collar.Footprint.Size.X, collar.Footprint.Size.Z);
        bool isMoving = Time.Delta > 0 && collar.LastCentre is { } last
            && Vector3.Distance(center, last) > MovingSpeed * Time.Delta;
        collar.LastCentre = center;
        float step = water.HullRingFadeTime > 0 ? Time.Delta / water.HullRingFadeTime : 1;
        collar.Visibility = Mathx.MoveTowards(collar.Visibility, isMoving ? 0 : 1, step);
        if (collar.Visibility <= 0) collar.HideRing();
        else ShowHullRing(collar, center, hull.EulerAngles.Y, size);
        FeedWake(collar, center, size);
    }

    void ShowHullRing(HullCollar collar, Vector3 center, float yaw, Vector2 size)
    {
        if (water.HullRingMaterial == null) return;
        bool appears = collar.Ring == null || !collar.Ring.Owner.ActiveSelf;
        if (collar.Ring == null) collar.Ring = WaterFloatRing.Create(water.Owner, water.HullRingMaterial);
        collar.Ring.Owner.SetActive(true);
        collar.Ring.Sync(center, yaw, size, round: false, water.HullRingWidth);
        if (appears) collar.Ring.Restart();
        collar.Ring.SetFade(collar.Visibility);
    }

    void FeedWake(HullCollar collar, Vector3 center, Vector2 size)
    {
        if (!water.BoatWakes || water.WakeMaterial == null) return;
        if (collar.Wake == null) collar.Wake = WaterWake.Create(water.Owner, water.WakeMaterial);
        collar.Wake.Track(center, water.WakeOf(size));
    }

    /// <summary>Changes when the object rises, sinks or is stretched, but not when it goes sideways.</summary>
    static float HeightSignature(SceneObject place) => place.Position.Y + 31 * place.LossyScale.Y;

    abstract class Collar
    {
        float m_signature = float.NaN;

        public List<MeshRenderer> Filters { get; } = new(4);

        /// <summary>The height of the water at the last measurement.</summary>
        public float Waterline { get; private set; } = float.NaN;

        /// <summary>Records the current state; true if it has to be measured again.</summary>
        public bool Changes(float signature, float waterline)
        {
            if (Mathx.Approximately(signature, m_signature) && Mathx.Approximately(waterline, Waterline)) return false;
            (m_signature, Waterline) = (signature, waterline);
            return true;
        }

        public abstract void End();
    }

    sealed class PoleCollar : Collar
    {
        public List<MeshSection.Foot> Feet { get; } = [];

        public List<WaterFloatRing> Rings { get; } = [];

        public override void End() => Rings.ForEach(static ring => ring.Owner.Destroy());
    }

    sealed class HullCollar : Collar
    {
        public WaterFloatRing? Ring { get; set; }

        public WaterWake? Wake { get; set; }

        public float Visibility { get; set; }

        public Vector3? LastCentre { get; set; }

        /// <summary>The bounds of the waterline in the hull's space; empty if the hull doesn't reach the water.</summary>
        public Bounds Footprint { get; set; } = Bounds.Empty;

        public void HideRing()
        {
            if (Ring != null) Ring.Owner.SetActive(false);
        }

        public override void End()
        {
            if (Ring != null) Ring.Owner.Destroy();
            if (Wake != null) Wake.Release();
        }
    }
}
