using System.Numerics;
using Engine.Drawing;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>
/// Sand that keeps traces: a mesh in place of the ground's own, whose middle is a height field. Mounds, craters and ruts are
/// stamped into it, and a changed stamp is taken away and added again. It is only visual; bodies land on the flat
/// <see cref="Ground"/>.
/// </summary>
[ExecutionOrder(ArenaSpace.FloorOrder)]
public sealed class SandTerrain : Component
{
    const float FollowMoveEpsilon = 0.002f, MinRadius = 0.05f;

    static readonly ShaderProperty s_eye = new("_SandTerrainEye"), s_eyeForward = new("_SandTerrainEyeForward");

    [Authored] Material? m_material;

    /// <summary>The picture whose texture tints the sand. Without it the terrain isn't drawn.</summary>
    [Authored] SpriteRenderer? m_background;

    /// <summary>Height of the sand above the ground.</summary>
    [Authored] float m_floorOffset = 0.01f;

    [Authored] float m_fallbackFloorHeight = 0.05f;

    /// <summary>Half size and centre of the deformable part, along world x and z.</summary>
    [Authored] Vector2 m_coreHalfSize = new(9.5f, 20.5f), m_coreCenter = new(0, 7.5f);

    [Authored] float m_coreCell = 0.15f;

    /// <summary>Multiplies the cell size when drawing has to be cheap.</summary>
    [Authored] float m_leanCellScale = 1;

    /// <summary>Bounds of the whole mesh: lowest x and z, highest x and z.</summary>
    [Authored] Vector4 m_outerBounds = new(-80, -24, 80, 95);

    [Authored] float m_outerCell = 6;

    /// <summary>Radius of the smoothing filter, in cells.</summary>
    [Authored] int m_smoothing = 1;

    /// <summary>Soft limits of the height, however many stamps overlap.</summary>
    [Authored] float m_maxRise = 0.6f, m_maxDepth = 0.7f;

    /// <summary>A fading stamp is applied anew only when it has changed by this height.</summary>
    [Authored] float m_minHeightStep = 0.003f;

    [Authored] float m_craterLip = 0.45f;

    [Authored] float m_poleMoundHeight = 0.3f;

    /// <summary>How far a mound reaches beyond its pole.</summary>
    [Authored] float m_poleMoundMargin = 0.9f;

    [Authored] float m_poleMoundFade = 0.25f;
    [Authored] float m_fallbackPoleHalfWidth = 0.5f;

    /// <summary>A pole that moves further loses its mound for good.</summary>
    [Authored] float m_poleMoveTolerance = 0.05f;

    /// <summary>How far a rut reaches beyond the wheel's tread.</summary>
    [Authored] float m_rutShoulder = 0.12f;

    [Authored] float m_rutDepthScale = 1, m_rutLip = 0.3f, m_rutFadeIn = 0.1f, m_rutStep = 0.3f;

    readonly GroundLookup m_ground = new();
    SandField? m_field;
    MeshRenderer? m_renderer;
    Material? m_instance;

    /// <summary>Components that the terrain has disabled and restores when it is removed.</summary>
    Component? m_hiddenGround, m_disabledPatches;

    SceneObject? m_liftedGround;
    Vector3 m_groundAuthoredLocal;

    readonly List<Stamp> m_stamps = new(32), m_baked = new(256);

    readonly Dictionary<Table, PoleMounds> m_poleMounds = [];
    readonly MeshSection m_section = new();
    readonly List<MeshSection.Foot> m_feet = [];

    /// <summary>For each row that a wheel has touched, which columns are dug.</summary>
    readonly Dictionary<int, bool[]> m_rutLines = [];

    bool m_rutsFinished;

    /// <summary>The sand of the open arena; null elsewhere.</summary>
    public static SandTerrain? Active { get; private set; }

    /// <summary>The height at which the level's wagons stand; NaN without wagons, and then the arena decides.</summary>
    public static float LevelFloor { get; set; } = float.NaN;

    public enum Profile { Mound, Crater, Rut }

    public float FloorHeight { get; private set; }

    /// <summary>Distance between two prints of a wheel.</summary>
    public float RutStep => m_rutStep;

    float Cell => MathF.Max(m_coreCell * (DrawQuality.Current.IsLean ? m_leanCellScale : 1), 0.05f);

    public override void OnEnable()
    {
        Active = this;
        FloorHeight = m_fallbackFloorHeight;
        m_instance = m_material != null ? new Material(m_material) { Name = $"{m_material.Name} (terrain)" } : null;
        m_renderer = ArenaSpace.AddSurface(Owner, "SandTerrain (runtime)", m_instance, receivesShadows: true);
        m_field = new SandField(
            m_renderer.Mesh!, m_coreCenter, m_coreHalfSize, Cell, m_outerBounds, m_outerCell, FloorHeight)
        {
            Smoothing = m_smoothing,
            MaxRise = m_maxRise,
            MaxDepth = m_maxDepth,
        };
        if (!Owner.TryGet<GroundPatches>(out var patches) || !patches.Enabled) return;
        (patches.Enabled, m_disabledPatches) = (false, patches);
    }

    public override void OnLateUpdate()
    {
        if (m_renderer == null) return;
        SyncGround();
        ArenaSpace.AlignToWorld(m_renderer.Owner);
        var camera = ArenaSpace.Camera;
        if (camera != null)
        {
            ShaderValues.Global.Set(s_eye, new Vector4(camera.Owner.Position, camera.Orthographic ? 1 : 0));
            ShaderValues.Global.Set(s_eyeForward, new Vector4(camera.Owner.Forward, 0));
        }

        m_renderer.Enabled = GroundPainting.Push(m_background, FloorHeight, m_ground.ShadowAlpha);
        if (!m_renderer.Enabled) return;
        SyncPoleMounds();
        Rebuild(Time.Now);
    }

    public override void OnDisable()
    {
        if (ReferenceEquals(Active, this)) Active = null;
        ForgetStamps();
        LowerGround();
        if (m_hiddenGround != null) m_hiddenGround.Enabled = true;
        if (m_disabledPatches != null) m_disabledPatches.Enabled = true;
        if (m_renderer != null) m_renderer.Owner.Destroy();
        if (m_instance != null) m_instance.Destroy();
        m_field?.Destroy();
        (m_hiddenGround, m_disabledPatches, m_renderer, m_instance) = (null, null, null, null);
    }

    void SyncGround()
    {
        var ground = m_ground.Ground;
        if (ground == null) return;
        LiftGround(ground.Owner);
        if (MathF.Abs(ground.Height + m_floorOffset - FloorHeight) > 0.0001f)
        {
            FloorHeight = ground.Height + m_floorOffset;
            m_field!.LevelOut(FloorHeight);
            ReapplyStamps();
        }

        if (ground.Renderer != null && ground.Renderer.Enabled)
            (ground.Renderer.Enabled, m_hiddenGround) = (false, ground.Renderer);
        if (m_instance != null) m_instance.Values.Set(GroundMaterial.ShadowColorValue, ground.ShadowColor);
    }

    void LiftGround(SceneObject ground)
    {
        if (float.IsNaN(LevelFloor) || m_liftedGround != ground) LowerGround();
        if (float.IsNaN(LevelFloor)) return;
        if (m_liftedGround == null) (m_liftedGround, m_groundAuthoredLocal) = (ground, ground.LocalPosition);
        float height = LevelFloor - m_floorOffset;
        if (MathF.Abs(ground.Position.Y - height) > 0.0001f) ground.Position = ground.Position with { Y = height };
    }

    void LowerGround()
    {
        if (m_liftedGround != null) m_liftedGround.LocalPosition = m_groundAuthoredLocal;
        m_liftedGround = null;
    }

    /// <inheritdoc cref="SandField.HeightAt"/>
    public float HeightAt(float x, float z) => m_field!.HeightAt(x, z);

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

        m_field!.Resurface();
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
        var (oldCenter, oldStrength, oldCells) = stamp.Applied;
        var (min, max) = stamp.Reach();
        var cells = stamp.Dead ? default : m_field!.CellsIn(min, max);
        var dirty = default(CellRect);
        if (oldStrength > 0)
        {
            m_field!.Add(stamp, oldCenter, oldCells, -oldStrength * stamp.Amplitude);
            dirty = oldCells;
        }

        if (strength > 0)
        {
            m_field!.Add(stamp, stamp.Center, cells, strength * stamp.Amplitude);
            dirty = dirty.Union(cells);
        }

        m_field!.MarkDirty(dirty);
        stamp.Applied = (stamp.Center, strength, cells);
    }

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

    /// <summary>Lets a wheel leave a rut along x, wherever none is yet. False if it can leave no more.</summary>
    public bool DigRut(Vector3 from, Vector3 to, float halfTread, float depth)
    {
        if (m_rutsFinished || m_renderer == null || m_field == null) return false;
        float[] columns = m_field.Columns, rows = m_field.Rows;
        if (to.Z < rows[0] || to.Z > rows[^1]) return false;
        int row = SandField.Nearest(rows, to.Z);
        if (!m_rutLines.TryGetValue(row, out var dug)) m_rutLines[row] = dug = new bool[columns.Length];
        int last = SandField.First(columns, MathF.Max(from.X, to.X) + 0.0001f);
        for (int column = SandField.First(columns, MathF.Min(from.X, to.X) - 0.0001f); depth > 0 && column < last; column++)
        {
            int start = column;
            while (column < last && !dug[column]) dug[column++] = true;
            if (column > start) AddRut(row, start, column - start, halfTread, depth);
        }

        return dug.AsSpan().Contains(false);
    }

    /// <summary>Wheels leave no more ruts in this level.</summary>
    public void FinishRuts() => m_rutsFinished = true;

    void AddRut(int row, int firstColumn, int columns, float halfTread, float depth)
    {
        float[] lines = m_field!.Columns;
        float spacing = lines[1] - lines[0], halfWidth = (m_rutShoulder + halfTread) / Stamp.RutWall;
        var start = new Vector3(lines[firstColumn] - spacing / 2, 0, m_field.Rows[row]);
        var size = new Vector2(spacing * columns, halfWidth);
        var rut = NewStamp(Profile.Rut, start, Vector3.UnitX, Vector3.UnitZ, size, m_rutDepthScale * depth, m_rutFadeIn);
        rut.Flat = Math.Clamp(halfTread / halfWidth, 0, 0.6f);
    }

    void ForgetRuts()
    {
        m_rutLines.Clear();
        m_rutsFinished = false;
    }

    void SyncPoleMounds()
    {
        foreach (var (table, mounds) in m_poleMounds)
        {
            var pole = ActivePoleOf(table);
            if (pole != null && !mounds.HasMoved(pole, m_poleMoveTolerance)) continue;
            foreach (var stamp in mounds.Stamps) Release(stamp, m_poleMoundFade);

            // A table that moved keeps its entry without mounds, so that it never gets new ones.
            mounds.Stamps.Clear();
            if (pole == null) m_poleMounds.Remove(table);
        }

        for (int i = 0; i < Platform.Alive.Count; i++)
        {
            if (Platform.Alive[i] is Table table && !m_poleMounds.ContainsKey(table) && ActivePoleOf(table) != null)
                m_poleMounds[table] = RaiseMounds(table.PoleRoot!);
        }
    }

    static SceneObject? ActivePoleOf(Table table) =>
        table != null && table.IsActiveAndEnabled && table.PoleRoot != null && table.PoleRoot.IsActive ? table.PoleRoot : null;

    PoleMounds RaiseMounds(SceneObject pole)
    {
        m_section.FindFeet(pole.GetAllBelow<MeshRenderer>(), pole, FloorHeight, m_feet);
        if (m_feet.Count == 0) m_feet.Add(new MeshSection.Foot(Vector3.Zero, m_fallbackPoleHalfWidth));
        var mounds = new PoleMounds(m_feet[0].LocalCenter, pole.ToWorld(m_feet[0].LocalCenter), []);
        foreach (var (center, radius) in m_feet)
        {
            var stamp = AddMound(pole.ToWorld(center), new Vector2(radius + m_poleMoundMargin), m_poleMoundHeight, null, fadeIn: 0);
            stamp.Transient = false;
            mounds.Stamps.Add(stamp);
        }

        return mounds;
    }

    /// <summary>The mounds of one table, and where its first foot stood when they were raised.</summary>
    sealed record PoleMounds(Vector3 LocalFoot, Vector3 Foot, List<Stamp> Stamps)
    {
        public bool HasMoved(SceneObject pole, float tolerance) =>
            ArenaSpace.FlatDistance(pole.ToWorld(LocalFoot), Foot) > tolerance;
    }

    /// <summary>Something that shapes the sand. The caller may keep it, to release it later.</summary>
    public sealed class Stamp
    {
        /// <summary>Where a rut's walls end, as a share of its half width.</summary>
        internal const float RutWall = 0.7f;

        public Profile Profile { get; internal init; }

        /// <summary>The stamp has faded, or its terrain is gone.</summary>
        public bool Dead { get; internal set; }

        /// <summary>The stamp is at full strength and at rest, and costs nothing any more.</summary>
        public bool Baked { get; internal set; }

        /// <summary>In world x and z, like the properties below. A rut begins here.</summary>
        internal Vector2 Center { get; set; }

        internal Vector2 Right { get; init; }

        internal Vector2 Forward { get; init; }

        /// <summary>Along the two axes; the first is a rut's whole length.</summary>
        internal Vector2 Radii { get; init; }

        /// <summary>The share of a rut's half width that has a flat bottom.</summary>
        internal float Flat { get; set; }

        /// <summary>The height of the rim, as a share of the depth.</summary>
        internal float Lip { get; init; }

        internal float Amplitude { get; init; }

        internal SceneObject? Follow { get; set; }

        internal Vector2 Offset { get; set; }

        internal double BornAt { get; init; }

        internal float FadeIn { get; init; }

        internal double ReleaseAt { get; set; } = double.PositiveInfinity;

        internal float FadeOut { get; set; }

        /// <summary>The stamp ends with the level.</summary>
        internal bool Transient { get; set; } = true;

        /// <summary>How it was last applied to the height field: position, strength (-1 if never) and cells.</summary>
        internal (Vector2 Center, float Strength, CellRect Cells) Applied { get; set; } = (default, -1, default);

        internal float StrengthAt(double now) =>
            ArenaSpace.Eased(now - BornAt, FadeIn) * (now >= ReleaseAt ? 1 - ArenaSpace.Eased(now - ReleaseAt, FadeOut) : 1);

        /// <summary>From -1 at the bottom of a pit to 1 on top of a mound.</summary>
        internal float ShapeAt(Vector2 fromCenter)
        {
            var at = new Vector2(Vector2.Dot(fromCenter, Right), Vector2.Dot(fromCenter, Forward)) / Radii;
            if (Profile == Profile.Rut)
            {
                float side = MathF.Abs(at.Y);
                if (at.X is < 0 or >= 1 || side >= 1) return 0;
                return Lip * Bump((side - 0.85f) / 0.15f) - Bump(MathF.Max((side - Flat) / (RutWall - Flat), 0));
            }

            float radius = at.Length();
            return Profile == Profile.Mound ? Bump(radius) : Lip * Bump((radius - 0.78f) / 0.22f) - Bump(radius);
        }

        /// <summary>The rectangle in which the shape isn't 0.</summary>
        internal (Vector2 Min, Vector2 Max) Reach()
        {
            float determinant = Right.X * Forward.Y - Right.Y * Forward.X;
            if (MathF.Abs(determinant) < 0.001f)
            {
                var square = new Vector2(MathF.Max(Radii.X, Radii.Y) * (Profile == Profile.Rut ? 2 : 1));
                return (Center - square, Center + square);
            }

            var along = new Vector2(Forward.Y, -Forward.X) * Radii.X / determinant;
            var across = Vector2.Abs(new Vector2(Right.Y, Right.X) * Radii.Y / determinant);
            if (Profile == Profile.Rut)
                return (Center + Vector2.Min(along, default) - across, Center + Vector2.Max(along, default) + across);
            var half = Vector2.SquareRoot(along * along + across * across);
            return (Center - half, Center + half);
        }

        static float Bump(float t) => t * t < 1 ? (1 - t * t) * (1 - t * t) : 0;
    }
}
