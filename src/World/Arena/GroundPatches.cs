using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// Paints a piece of ground in front of the foot of each pole, so that the pole stands in the ground and not on it. What lies in
/// the sand can be given one, too.
/// </summary>
[ExecutionOrder(ArenaSpace.FloorOrder)]
public sealed class GroundPatches : Component
{
    /// <summary>All patches are drawn behind the rest of the scene: heaps before poles, and traces behind both.</summary>
    public const int HeapBandTop = -1, HeapBandFloor = -1000, PoleSortingOrder = -1001, TraceSortingOrder = -1002;

    const float SeedRange = 50;

    /// <summary>Larger meshes are not treated as poles.</summary>
    const float MaxPoleMeshHalfWidth = 4, MaxPoleMeshHeight = 6;

    /// <summary>A wider one is a frame of legs.</summary>
    const float MaxPoleHalfWidth = 1.5f;

    /// <summary>Above the floor; legs are looked for here.</summary>
    const float FootHeight = 0.05f;

    /// <summary>A mesh with no more vertices is a flat quad: a painted shadow.</summary>
    const int BlobQuadMaxVertices = 4;

    /// <summary>Supplies the ground's texture.</summary>
    [Authored] SpriteRenderer? m_background;

    [Authored] float m_floorHeight = 0.05f;

    /// <summary>The shape of a patch. Without it there are none.</summary>
    [Authored] Sprite? m_patch;

    [Authored] List<Sprite> m_patchVariants = [];
    [Authored] Material? m_material;

    /// <summary>Lets patches hide what lies behind them.</summary>
    [Authored] Material? m_depthMaterial;

    [Authored] Color m_color = Color.White;
    [Authored] float m_scale = 1;
    [Authored] Vector3 m_anchorOffset;

    /// <summary>How far in front of the pole its patch stands.</summary>
    [Authored] float m_depthMargin = 0.15f;

    [Authored] float m_fallbackPoleHalfWidth = 0.5f;

    /// <summary>The share of a heap's height that it rises out of the ground with.</summary>
    [Authored] float m_heapRisePivot = 0.2f;

    [Authored] DebugView m_debugView;

    /// <summary>By the radius of a leg.</summary>
    [Authored] float m_legScale = 2.4f;

    /// <summary>Defaults to the poles' sprites.</summary>
    [Authored] Sprite? m_heapPatch;

    [Authored] List<Sprite> m_heapVariants = [];
    [Authored] float m_heapRiseDuration = 0.25f;

    /// <summary>How wide the heap in the sprite is.</summary>
    [Authored] float m_maskBaseWidth = 1.63f;

    /// <summary>As a share of the body's width.</summary>
    [Authored] float m_moundWidth = 1;

    [Authored] float m_moundMinWidth = 0.6f;

    /// <summary>Of a body this long and this steep, only what lies within the band above the floor counts.</summary>
    [Authored] float m_partialHeapMinLength = 3, m_partialHeapMinAngle = 30, m_partialHeapBand = 0.3f;

    /// <summary>The share of the body that a heap covers.</summary>
    [Authored] float m_moundMaxClimb = 0.15f;

    [Authored] float m_moundMinSquash = 0.1f;

    readonly GroundLookup m_ground = new();

    /// <summary>Shared by all patches of a sprite.</summary>
    readonly Dictionary<Sprite, Mesh> m_meshes = [];

    readonly Dictionary<Table, List<GroundPatch>> m_patches = [];
    readonly MeshSection m_section = new();
    readonly List<MeshSection.Foot> m_feet = [];
    readonly List<Table> m_dead = [];
    readonly List<Renderer> m_renderers = [];

    readonly List<Mound> m_mounds = [], m_sorted = [];
    int m_moundSerial;

    public enum DebugView { Off, Mask, Painting, Shadow, Hidden }

    public override void OnLateUpdate()
    {
        var camera = ArenaSpace.Camera;
        if (camera == null || m_patch == null || m_material == null || !PushBackground())
        {
            Clear();
            return;
        }

        SyncPatches(camera);
        SyncMounds(camera);
    }

    public override void OnDisable() => Clear();

    public override void OnDestroy()
    {
        foreach (var mesh in m_meshes.Values) mesh.Destroy();
        m_meshes.Clear();
    }

    public void Clear()
    {
        foreach (var patch in m_patches.Values.SelectMany(static patches => patches)) patch.Destroy();
        m_patches.Clear();
        while (m_mounds.Count > 0) RemoveMound(m_mounds.Count - 1);
    }

    bool PushBackground()
    {
        var floor = m_ground.Renderer;
        ShaderValues.Global.Set(PatchValues.Debug, (float)m_debugView);
        return GroundPainting.Push(
            m_background, m_floorHeight, floor != null && floor.IsActiveAndEnabled ? m_ground.ShadowAlpha : 0);
    }

    void SyncPatches(Camera camera)
    {
        foreach (var (table, patches) in m_patches)
        {
            if (table != null && table.IsActiveAndEnabled) continue;
            foreach (var patch in patches) patch.Destroy();
            m_dead.Add(table!);
        }

        foreach (var table in m_dead) m_patches.Remove(table);
        m_dead.Clear();
        for (int i = 0; i < Platform.Alive.Count; i++)
        {
            if (Platform.Alive[i] is Table table && table.IsActiveAndEnabled && table.PoleRoot != null)
                SyncPatch(table, table.PoleRoot, camera);
        }
    }

    void SyncPatch(Table table, SceneObject pole, Camera camera)
    {
        if (!m_patches.TryGetValue(table, out var patches)) m_patches[table] = patches = [AddPatch(table, pole.Position)];
        if (pole.IsActive && !patches[0].Measured)
        {
            MeasurePole(patches[0], pole);
            if (patches[0].IsFrame) AddLegs(patches, table, pole);
        }

        foreach (var patch in patches) SyncPatch(patch, pole, camera);
    }

    GroundPatch AddPatch(Table table, Vector3 position)
    {
        var sprite = PickSprite(position, m_patch!, m_patchVariants);
        return BuildPatch(sprite, table.Owner.Name, position, PoleSortingOrder, hasDepth: true);
    }

    void AddLegs(List<GroundPatch> patches, Table table, SceneObject pole)
    {
        m_section.FindFeet(pole.GetAllBelow<MeshRenderer>(), pole, m_floorHeight + FootHeight, m_feet);
        foreach (var (center, radius) in m_feet)
        {
            var leg = AddPatch(table, pole.ToWorld(center));
            (leg.Measured, leg.LocalFoot, leg.PoleHalfWidth, leg.FootY) = (true, center, radius, m_floorHeight);
            leg.Scale = m_legScale * radius;
            patches.Add(leg);
        }
    }

    void SyncPatch(GroundPatch patch, SceneObject pole, Camera camera)
    {
        patch.Renderer.Enabled = pole.IsActive && !patch.IsFrame;
        if (patch.DepthRenderer != null)
            patch.DepthRenderer.Enabled = pole.IsActive && patch.Blob != null && patch.Blob.IsActiveAndEnabled;
        if (!patch.Renderer.Enabled) return;
        var foot = pole.ToWorld(patch.LocalFoot) with { Y = patch.FootY };
        if (patch.IsPlaced(foot, camera)) return;
        float reach = patch.PoleHalfWidth + m_depthMargin;
        var scale = new Vector2(m_scale * patch.Scale * MathF.Abs(pole.LossyScale.X));
        Place(patch, m_anchorOffset + foot, reach, scale, camera, 1);
        PushMaterial(patch, new Vector2(foot.X, foot.Z), patch.PoleHalfWidth, reach, 1);
    }

    void MeasurePole(GroundPatch patch, SceneObject pole)
    {
        patch.Measured = true;
        (patch.PoleHalfWidth, patch.FootY) = (0, float.PositiveInfinity);
        m_renderers.Clear();
        pole.GetAllBelow(m_renderers, includeInactive: true);
        foreach (var renderer in m_renderers)
        {
            var mesh = renderer is MeshRenderer body ? body.Mesh : null;
            if (mesh != null && mesh.Positions.Count <= BlobQuadMaxVertices)
            {
                if (patch.Blob == null) patch.Blob = (MeshRenderer)renderer;
                continue;
            }

            if (!renderer.Owner.IsActive) continue;
            float radius = mesh != null
                ? RadiusOf(mesh, renderer.Owner, pole.Position)
                : RadiusOf(renderer.Bounds, pole.Position);
            patch.IsFrame |= radius > MaxPoleHalfWidth;
            if (radius > MaxPoleMeshHalfWidth || renderer.Bounds.Size.Y > MaxPoleMeshHeight) continue;
            patch.PoleHalfWidth = MathF.Max(patch.PoleHalfWidth, radius);
            patch.FootY = MathF.Min(patch.FootY, renderer.Bounds.Min.Y);
        }

        if (float.IsPositiveInfinity(patch.FootY)) (patch.PoleHalfWidth, patch.FootY) = (m_fallbackPoleHalfWidth, m_floorHeight);
    }

    /// <summary>The mesh's horizontal radius around the pole's axis.</summary>
    static float RadiusOf(Mesh mesh, SceneObject place, Vector3 pole)
    {
        var reach = (Vector3.Abs(mesh.Bounds.Center) + mesh.Bounds.Extents) * Vector3.Abs(place.LossyScale);
        var offset = place.Position - pole;
        return MathF.Max(reach.X, reach.Z) + MathF.Sqrt(offset.X * offset.X + offset.Z * offset.Z);
    }

    static float RadiusOf(in Bounds bounds, Vector3 pole)
    {
        var reach = Vector3.Max(Vector3.Abs(bounds.Min - pole), Vector3.Abs(bounds.Max - pole));
        return MathF.Max(reach.X, reach.Z);
    }

    /// <summary>Null without a sprite or material, or if the body has no visible mesh.</summary>
    /// <param name="visual">Shows the body.</param>
    /// <param name="follow">The heap goes along with it.</param>
    /// <param name="settleDepth">How deep the body will sink.</param>
    public Mound? AddMound(SceneObject? visual, SceneObject? follow, float settleDepth)
    {
        var camera = ArenaSpace.Camera;
        if (visual == null || camera == null || m_patch == null || m_material == null) return null;
        var position = follow != null ? follow.Position : visual.Position;
        var sprite = m_heapPatch != null
            ? PickSprite(position, m_heapPatch, m_heapVariants)
            : PickSprite(position, m_patch, m_patchVariants);
        var mound = new Mound { Follow = follow, BornAt = Time.Now, Serial = m_moundSerial++ };
        if (!Fit(mound, sprite, visual, settleDepth, camera)) return null;
        mound.Patch = BuildPatch(sprite, visual.Name, mound.Pivot, HeapBandTop, hasDepth: false);
        mound.BodyRenderers = visual.GetAllBelow<Renderer>(includeInactive: true);
        m_mounds.Add(mound);
        return mound;
    }

    public void RefitMound(Mound? mound, SceneObject? visual, float settleDepth)
    {
        var camera = ArenaSpace.Camera;
        if (mound?.Patch != null && visual != null && camera != null) Fit(mound, mound.Patch.Sprite, visual, settleDepth, camera);
    }

    public void ReleaseMound(Mound? mound, float fadeSeconds)
    {
        if (mound?.Patch == null) return;
        if (fadeSeconds <= 0) RemoveMound(m_mounds.IndexOf(mound));
        else if (double.IsPositiveInfinity(mound.ReleaseAt)) (mound.ReleaseAt, mound.ReleaseFade) = (Time.Now, fadeSeconds);
    }

    void RemoveMound(int index)
    {
        m_mounds[index].Patch!.Destroy();
        m_mounds[index].Patch = null;
        m_mounds.RemoveAt(index);
    }

    void SyncMounds(Camera camera)
    {
        for (int i = m_mounds.Count - 1; i >= 0; i--)
        {
            var mound = m_mounds[i];
            float left = Time.Now < mound.ReleaseAt ? 1 : 1 - (float)(Time.Now - mound.ReleaseAt) / mound.ReleaseFade;
            if (left <= 0)
            {
                RemoveMound(i);
                continue;
            }

            if (mound.Follow != null) mound.Pivot = (mound.Follow.Position + mound.Offset) with { Y = m_floorHeight };
            else mound.BodyRenderers = null;
            float rise = ArenaSpace.Eased(Time.Now - mound.BornAt, m_heapRiseDuration);
            Place(mound.Patch!, mound.Pivot, mound.RimDepth + m_depthMargin, mound.Scale, camera, rise);
            PushMaterial(mound.Patch!, new Vector2(mound.Pivot.X, mound.Pivot.Z), mound.BaseRadius, 0, left * mound.Alpha);
        }

        OrderMounds(camera);
    }

    /// <summary>Sorts from far to near, with each body just behind its own heap.</summary>
    void OrderMounds(Camera camera)
    {
        int slots = 0;
        foreach (var mound in m_mounds)
        {
            mound.SortDistance = camera.DistanceOf(mound.Pivot);
            slots += mound.BodyRenderers != null ? 2 : 1;
            m_sorted.Add(mound);
        }

        m_sorted.Sort(static (a, b) => (b.SortDistance, a.Serial).CompareTo((a.SortDistance, b.Serial)));
        int order = Math.Max(-slots, HeapBandFloor);
        foreach (var mound in m_sorted)
        {
            if (mound.BodyRenderers != null) SetBodyOrder(mound, Math.Min(order++, HeapBandTop));
            mound.Patch!.Renderer.SortingOrder = Math.Min(order++, HeapBandTop);
        }

        m_sorted.Clear();
    }

    static void SetBodyOrder(Mound mound, int order)
    {
        if (!mound.BodyTransparent || order == mound.BodyOrder) return;
        mound.BodyOrder = order;
        foreach (var renderer in mound.BodyRenderers!)
        {
            if (renderer != null && renderer.Material != null && renderer.Material.IsTransparent) renderer.SortingOrder = order;
        }
    }

    bool Fit(Mound mound, Sprite sprite, SceneObject visual, float settleDepth, Camera camera)
    {
        var front = ArenaSpace.Flatten(camera.Owner.Forward, Vector3.UnitZ);
        var turn = Angles.LookRotation(front, Vector3.UnitY);
        var footprint = MeasureFootprint(visual, Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(turn)), out bool partial);
        if (footprint.IsEmpty) return false;
        var foot = Vector3.Transform(new Vector3(footprint.Center.X, m_floorHeight, footprint.Min.Z), turn);
        var view = camera.Orthographic ? camera.Owner.Forward : foot - camera.Owner.Position;
        float steepness = Math.Clamp(-view.Y / MathF.Max(view.Length(), 0.0001f), 0, 1);
        float climb = steepness * footprint.Size.Z
            + MathF.Sqrt(1 - steepness * steepness) * (footprint.Max.Y - settleDepth - m_floorHeight);
        float spriteHeight = (1 - sprite.Pivot.Y) * sprite.Size.Y + steepness * m_maskBaseWidth / 2;
        float width = MathF.Max(m_moundMinWidth, m_moundWidth * MathF.Max(footprint.Size.X, 0.01f)) / m_maskBaseWidth;
        float height = m_moundMaxClimb * MathF.Max(climb, 0) / MathF.Max(spriteHeight, 0.0001f);

        mound.Partial = partial;
        mound.Scale = new Vector2(width, MathF.Max(MathF.Min(height, width), width * m_moundMinSquash));
        mound.RimDepth = m_maskBaseWidth / 2 * mound.Scale.Y;
        mound.BaseRadius = m_maskBaseWidth / 2 * width;
        (mound.Pivot, mound.Front) = (foot + front * mound.RimDepth, front);
        mound.FrontOffset = -front * (m_depthMargin + mound.RimDepth);
        if (mound.Follow != null) mound.Offset = (mound.Pivot - mound.Follow.Position) with { Y = 0 };
        return true;
    }

    /// <summary>The body's bounds, with x to the camera's right and z away from it.</summary>
    Bounds MeasureFootprint(SceneObject visual, in Matrix4x4 toView, out bool partial)
    {
        Bounds whole = Bounds.Empty, low = Bounds.Empty;
        var longest = Vector3.Zero;
        foreach (var body in BodyShapes.Of(visual))
        {
            var (box, matrix) = (body.Mesh!.Bounds, body.Owner.LocalToWorld * toView);
            whole = whole.Union(box.Transform(matrix));
            low = low.Union(BodyShapes.PartBelow(box, matrix, m_floorHeight + m_partialHeapBand));
            var size = box.Size;
            var axis = size.X >= size.Y && size.X >= size.Z ? Vector3.UnitX : size.Y >= size.Z ? Vector3.UnitY : Vector3.UnitZ;
            var span = Vector3.TransformNormal(axis * size, matrix);
            if (span.Length() > longest.Length()) longest = span;
        }

        float length = longest.Length();
        partial = m_partialHeapMinLength > 0 && length >= m_partialHeapMinLength && !low.IsEmpty
            && MathF.Asin(MathF.Min(MathF.Abs(longest.Y) / length, 1)) * Angles.ToDegrees >= m_partialHeapMinAngle;
        return partial ? low with { Max = low.Max with { Y = whole.Max.Y } } : whole;
    }

    /// <summary>Deterministic: the same position always gets the same sprite.</summary>
    static Sprite PickSprite(Vector3 position, Sprite main, List<Sprite> variants)
    {
        if (variants.Count == 0) return main;
        int hash = unchecked((Cell(position.X) * 73856093) ^ (Cell(position.Y) * 19349663) ^ (Cell(position.Z) * 83492791));
        int pick = (hash & int.MaxValue) % (variants.Count + 1);
        return pick == 0 || variants[pick - 1] == null ? main : variants[pick - 1];
    }

    static int Cell(float coordinate) => (int)MathF.Round(coordinate * 10);

    GroundPatch BuildPatch(Sprite sprite, string label, Vector3 seed, int sortingOrder, bool hasDepth)
    {
        var place = new SceneObject($"GroundPatch ({label}, {sprite.Name})", Owner);
        var mesh = GetMesh(sprite);
        var renderer = AddRenderer(place, mesh, m_material!, label, sortingOrder, isLit: true);
        var depth = hasDepth && m_depthMaterial != null
            ? AddRenderer(new SceneObject("FloorDepth", place), mesh, m_depthMaterial, label, sortingOrder, isLit: false)
            : null;
        return new GroundPatch(place, sprite, renderer, depth)
        {
            NoiseSeed = new Vector2(
                Mathx.Repeat(seed.Z * 3.17f + seed.X * 7.31f, SeedRange),
                Mathx.Repeat(seed.Z * 5.77f - seed.X * 2.39f, SeedRange)),
        };
    }

    static MeshRenderer AddRenderer(SceneObject place, Mesh mesh, Material template, string label, int sortingOrder, bool isLit)
    {
        var renderer = place.Add<MeshRenderer>();
        renderer.Mesh = mesh;
        renderer.Material = new Material(template) { Name = $"{template.Name} ({label})" };
        renderer.Shadows = ShadowMode.Off;
        renderer.ReceivesShadows = isLit;
        renderer.SortingOrder = sortingOrder;
        return renderer;
    }

    Mesh GetMesh(Sprite sprite)
    {
        if (m_meshes.TryGetValue(sprite, out var known)) return known;
        var builder = new MeshBuilder();
        var (uv, corner) = (sprite.TextureCoordinates, -sprite.Pivot * sprite.Size);
        for (int i = 0; i < 4; i++)
        {
            var share = new Vector2(i & 1, i >> 1);
            var texturePoint = new Vector2(uv.X + share.X * (uv.Z - uv.X), uv.Y + share.Y * (uv.W - uv.Y));
            builder.Add(new Vector3(corner + share * sprite.Size, 0), -Vector3.UnitZ, texturePoint);
        }

        builder.Grid(0, 2, 2);
        return m_meshes[sprite] = builder.Build(sprite.Name);
    }

    /// <summary>Places a patch in front of a foot point, scaled to look as large as it would at that point.</summary>
    /// <param name="patch">To be placed.</param>
    /// <param name="foot">On the floor.</param>
    /// <param name="pullIn">Distance from the foot towards the camera.</param>
    /// <param name="scale">In the world, before perspective.</param>
    /// <param name="camera">The one that it faces.</param>
    /// <param name="rise">From 0, under the ground, to 1.</param>
    void Place(GroundPatch patch, Vector3 foot, float pullIn, Vector2 scale, Camera camera, float rise)
    {
        var eye = camera.Owner;
        float size = 1;
        if (camera.Orthographic) foot -= eye.Forward * pullIn;
        else
        {
            float distance = MathF.Max(Vector3.Distance(eye.Position, foot), 0.0001f);
            size = MathF.Max((distance - pullIn) / distance, 0.05f);
            foot = Vector3.Lerp(eye.Position, foot, size);
        }

        if (rise < 1)
        {
            float bottom = m_meshes[patch.Sprite].Bounds.Min.Y;
            foot += eye.Up * ((1 - rise) * size * (bottom - m_heapRisePivot * patch.Sprite.Size.Y) * scale.Y);
        }

        patch.WorldScale = scale;
        patch.Transform.SetPlace(foot, eye.Rotation);
        patch.Transform.LocalScale =
            size * new Vector3(scale.X, scale.Y * rise, scale.X) / Vector3.Max(Owner.LossyScale, new Vector3(1e-6f));
    }

    /// <param name="patch">The one to paint.</param>
    /// <param name="axis">Of the pole or body, seen from above.</param>
    /// <param name="baseRadius">Of the pole or body.</param>
    /// <param name="depthRadius">How far before the axis the patch stands.</param>
    /// <param name="alpha">Opacity.</param>
    void PushMaterial(GroundPatch patch, Vector2 axis, float baseRadius, float depthRadius, float alpha)
    {
        var values = patch.Material.Values;
        values.CopyFrom(m_material!.Values);
        values.Set(Material.MainTextureValue, patch.Sprite.Texture);
        var color = m_material.Values.GetColor(Material.ColorValue) * m_color;
        values.Set(Material.ColorValue, color.WithAlpha(color.A * alpha));
        if (m_ground.Ground != null) values.Set(GroundMaterial.ShadowColorValue, m_ground.Ground.ShadowColor);
        var maskSize = new Vector4(patch.Sprite.Size * patch.WorldScale, patch.NoiseSeed.X, patch.NoiseSeed.Y);
        values.Set(PatchValues.MaskSize, maskSize);
        values.Set(PatchValues.Pole, new Vector4(axis, baseRadius, depthRadius));
        if (patch.DepthRenderer == null) return;
        var depth = patch.DepthRenderer.Material!.Values;
        depth.CopyFrom(m_depthMaterial!.Values);
        depth.Set(Material.MainTextureValue, patch.Sprite.Texture);
        depth.Set(PatchValues.MaskSize, maskSize);
        foreach (var slider in PatchValues.Sliders) depth.Set(slider, m_material.Values.GetFloat(slider));
    }

    /// <summary>A painted heap in front of a body that lies in the sand.</summary>
    public sealed class Mound
    {
        /// <summary>Set by the owner to fade the heap in.</summary>
        public float Alpha { get; set; }

        /// <summary>The body is long and steep: the heap fits only what is near the floor.</summary>
        public bool Partial { get; set; }

        /// <summary>The body is transparent, so it has to be sorted among the heaps.</summary>
        public bool BodyTransparent { get; set; }

        public Vector3 FrontEdge => Pivot + FrontOffset;

        public Vector3 ToCamera => -Front;

        /// <summary>Null once the heap is gone.</summary>
        internal GroundPatch? Patch { get; set; }

        internal SceneObject? Follow { get; init; }

        /// <summary>Offset from the followed object to the pivot.</summary>
        internal Vector3 Offset { get; set; }

        internal Vector3 Pivot { get; set; }

        /// <summary>Distance from the body's front to the pivot.</summary>
        internal float RimDepth { get; set; }

        internal Vector3 FrontOffset { get; set; }

        /// <summary>The camera's forward direction, projected onto the ground.</summary>
        internal Vector3 Front { get; set; }

        internal float BaseRadius { get; set; }

        internal Vector2 Scale { get; set; }

        internal double BornAt { get; init; }

        internal double ReleaseAt { get; set; } = double.PositiveInfinity;

        internal float ReleaseFade { get; set; }

        /// <summary>Null once the body is gone.</summary>
        internal List<Renderer>? BodyRenderers { get; set; }

        internal float SortDistance { get; set; }

        internal int Serial { get; init; }

        internal int BodyOrder { get; set; } = int.MinValue;
    }
}
