using System.Numerics;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>
/// Renders one camera: shadows, opaque meshes, the sky, then the sorted pass. Objects that share mesh and shader are instanced in
/// one draw call.
/// </summary>
sealed unsafe class SceneRenderer
{
    /// <summary>Writes the transforms and shader values of instances.</summary>
    public delegate void InstanceFiller(Span<MeshInstance> instances, MaterialShader shader, Material material);

    static readonly HashSet<(MaterialShader Shader, int Streams, DrawState State)> s_prepared = [];
    static readonly List<(MeshRenderer Renderer, Material Material)> s_toPrepare = [];

    readonly GraphicsDevice m_device;
    readonly ShadowMap m_shadowMap;
    readonly GpuBuffer m_sceneBuffer;
    readonly GpuBuffer m_instanceBuffer;
    readonly GpuBuffer m_looseBuffer;
    readonly QuadBatch m_quads;
    readonly MeshDrawList m_solid = new();
    readonly MeshDrawList m_casters = new();
    readonly MeshDrawList m_transparent = new();
    MeshInstance[] m_instances = new MeshInstance[256];

    /// <summary>The place of an instance without size.</summary>
    int m_nothing;

    Matrix4x4 m_viewProjection;

    public SceneRenderer(GraphicsDevice device)
    {
        m_device = device;
        m_shadowMap = new ShadowMap(device);
        m_sceneBuffer = new GpuBuffer(device);
        m_instanceBuffer = new GpuBuffer(device);
        m_looseBuffer = new GpuBuffer(device);
        m_quads = new QuadBatch(device);
        Ribbons = new RibbonBatch(device);
    }

    public RibbonBatch Ribbons { get; }

    /// <summary>See <see cref="MeshRenderer.Prepare"/>.</summary>
    public static void Prepare(MeshRenderer renderer, Material material)
    {
        if (GraphicsDevice.Current is not { } device || renderer.Mesh == null) return;
        if (s_prepared.Add((material.ShaderOn(device), renderer.Mesh.StreamMask(), material.State)))
            s_toPrepare.Add((renderer, material));
    }

    public void Draw(Camera camera, RenderTarget target)
    {
        m_viewProjection = camera.View * camera.Projection;
        var sky = Sky.Current != null ? Sky.Current.Painting(m_device) : null;
        m_shadowMap.Resize(DrawQuality.Current.ShadowMapSize);
        Collect(camera, pixelsAUnit: camera.Projection.M22 * target.Height / 2);
        var shadowMatrix = CollectCasters();
        UploadInstances();
        FillSceneBlock(camera, shadowMatrix, new Vector2(target.Width, target.Height));
        if (shadowMatrix is { } light) DrawShadows(light);

        m_device.SetTarget(target);
        Clear(camera);
        m_shadowMap.Bind();
        sky?.Bind(m_device);
        DrawParts(m_solid);
        DrawPrepared();
        if (camera.ClearFlags == ClearFlags.Sky) sky?.Draw(m_device, m_viewProjection);

        var context = new DrawContext(m_device, camera, m_viewProjection, m_quads);
        SortedDrawables.Draw(context);
    }

    /// <summary>Draws a renderer's transparent parts, at its turn among the sorted drawables.</summary>
    public void DrawTransparent(MeshRenderer renderer)
    {
        var draws = m_transparent.Draws;
        for (int i = renderer.FirstTransparentDraw; i < draws.Length && draws[i].Renderer == renderer; i++)
        {
            DrawTransparent(draws[i], m_transparent.FirstInstance + i);
        }
    }

    /// <summary>Draws many instances of one mesh that have no scene objects.</summary>
    /// <param name="picture">In place of the material's main texture.</param>
    public void DrawMeshes(Renderer renderer, Mesh? mesh, Texture? picture, int count, InstanceFiller fill)
    {
        var material = renderer.Material;
        if (mesh == null || material == null) return;
        var shader = material.ShaderOn(m_device);
        if (m_instances.Length < count) m_instances = new MeshInstance[count * 2];
        fill(m_instances.AsSpan(0, count), shader, material);
        m_looseBuffer.Fill<MeshInstance>(m_instances.AsSpan(0, count));
        m_device.Apply(material.State);
        shader.Use(m_device, material, renderer.OverridesOrNone, picture);
        shader.SetMesh(mesh.Bounds, receivesShadows: true);
        if (DrawQuality.Current.IsLean) mesh = mesh.Coarse;
        mesh.Bind(m_device, m_looseBuffer, sizeof(MeshInstance), 0);
        mesh.DrawInstances(m_device, mesh.GetSubMesh(0), count);
    }

    void Collect(Camera camera, float pixelsAUnit)
    {
        m_solid.Clear();
        m_transparent.Clear();
        var frustum = new Frustum(m_viewProjection);
        foreach (var renderer in MeshRenderer.All)
        {
            if (renderer.Shadows == ShadowMode.Only) continue;
            renderer.CheckBounds();
            if (!frustum.MaySee(renderer.Bounds)) continue;
            renderer.MarkSeen();
            int before = m_transparent.Count;
            var detail = DrawQuality.Current.IsLean ? MeshDetail.Of(renderer.Bounds, m_viewProjection, pixelsAUnit) : default;
            AddParts(renderer, detail, m_solid, m_transparent);
            if (m_transparent.Count == before) continue;
            renderer.FirstTransparentDraw = before;
            SortedDrawables.AddForNextPass(renderer);
        }

        m_solid.Sort();
    }

    Matrix4x4? CollectCasters()
    {
        m_casters.Clear();
        var sun = SunLight.Current;
        if (sun == null || sun.ShadowStrength <= 0 || m_solid.Count + m_transparent.Count == 0) return null;
        var matrix = ShadowMap.MatrixOf(sun);
        var frustum = new Frustum(matrix);
        var detail = new MeshDetail(IsCoarse: DrawQuality.Current.IsLean, Depth: 0);
        foreach (var renderer in MeshRenderer.All)
        {
            if (renderer.Shadows == ShadowMode.Off) continue;
            renderer.CheckBounds();
            if (frustum.MaySee(renderer.Bounds)) AddParts(renderer, detail, m_casters, m_casters, asShadow: true);
        }

        m_casters.Sort();
        return m_casters.Count > 0 ? matrix : null;
    }

    void AddParts(MeshRenderer renderer, MeshDetail detail, MeshDrawList solid, MeshDrawList transparent, bool asShadow = false)
    {
        var mesh = renderer.Mesh;
        if (mesh == null) return;
        if (detail.IsCoarse) mesh = mesh.Coarse;
        for (int part = 0; part < mesh.SubMeshCount; part++)
        {
            var material = renderer.MaterialOf(part);
            if (material == null || (asShadow && !material.ThrowsShadow)) continue;
            var draw = new MeshDraw(renderer, mesh, part, material, material.ShaderOn(m_device), detail.Depth);
            (material.IsTransparent ? transparent : solid).Add(draw);
        }
    }

    void UploadInstances()
    {
        int count = 0;
        m_solid.WriteInstances(ref m_instances, ref count);
        m_casters.WriteInstances(ref m_instances, ref count);
        m_transparent.WriteInstances(ref m_instances, ref count);
        if (count == m_instances.Length) Array.Resize(ref m_instances, count * 2);
        m_nothing = count++;
        m_instances[m_nothing] = default;
        m_instanceBuffer.Fill<MeshInstance>(m_instances.AsSpan(0, count));
    }

    void FillSceneBlock(Camera camera, Matrix4x4? shadowMatrix, Vector2 pixels)
    {
        var lamps = default(PointLights);
        ParticleLoop.Shine(ref lamps);
        var block = new SceneBlock
        {
            ViewProjection = m_viewProjection,
            Eye = new Vector4(camera.Owner.Position, Time.SinceScene),
            View = new Vector4(0, lamps.Count, pixels.X, pixels.Y),
            Floor = new Vector4(float.MinValue),
            LampPlaces = lamps.Places,
            LampColors = lamps.Colors,
        };
        if (SunLight.Current != null) SunLight.Current.Fill(ref block);
        if (Sky.Current != null) Sky.Current.Fill(ref block);
        if (shadowMatrix is { } matrix)
        {
            block.ShadowMatrix = matrix;
            block.ShadowTiling = m_shadowMap.PrepareTiles(SunLight.Current!.MinMaxTile, pixels);
        }
        else block.Sun.W = 0;
        m_sceneBuffer.Fill<SceneBlock>([block]);
        m_device.BindBlock(m_sceneBuffer, ShaderProgram.SceneBinding);
    }

    void DrawShadows(in Matrix4x4 matrix)
    {
        m_shadowMap.Begin();
        var draws = m_casters.Draws;
        for (int i = 0; i < draws.Length;)
        {
            int count = 1;
            while (i + count < draws.Length && draws[i].JoinsAsShadow(draws[i + count])) count++;
            ref readonly var draw = ref draws[i];
            m_device.Apply(new DrawState(Depth: DepthMode.TestAndWrite, Cull: draw.Material.Cull));
            draw.Shader.UseForDepth(matrix, draw.Mesh.BoundsOf(draw.SubMesh));
            draw.Mesh.Bind(m_device, m_instanceBuffer, sizeof(MeshInstance), m_casters.FirstInstance + i);
            draw.Mesh.DrawInstances(m_device, draw.Mesh.GetSubMesh(draw.SubMesh), count);
            i += count;
        }

        m_shadowMap.End();
    }

    void Clear(Camera camera)
    {
        if (camera.ClearFlags == ClearFlags.Nothing) return;
        bool keepsColor = camera.ClearFlags == ClearFlags.Depth || (camera.ClearFlags == ClearFlags.Sky && Sky.Current != null);
        m_device.Clear(keepsColor ? null : camera.BackgroundColor);
    }

    void DrawParts(MeshDrawList list)
    {
        var draws = list.Draws;
        for (int i = 0; i < draws.Length;)
        {
            int count = 1;
            while (i + count < draws.Length && draws[i].Joins(draws[i + count])) count++;
            DrawRun(draws[i], list.FirstInstance + i, count);
            i += count;
        }
    }

    void DrawPrepared()
    {
        foreach (var (renderer, material) in s_toPrepare)
        {
            if (renderer == null || renderer.Mesh == null) continue;
            var mesh = DrawQuality.Current.IsLean ? renderer.Mesh.Coarse : renderer.Mesh;
            var draw = new MeshDraw(renderer, mesh, 0, material, material.ShaderOn(m_device), 0);
            if (material.WritesDepth) DrawDepth(draw, m_nothing);
            DrawRun(draw, m_nothing, 1);
        }

        s_toPrepare.Clear();
    }

    void DrawTransparent(in MeshDraw draw, int instance)
    {
        // What is too small for its fine mesh is also too small to show surfaces behind its nearest one.
        bool isCoarse = draw.Mesh != draw.Renderer.Mesh;
        if (draw.Material.WritesDepth && !isCoarse) DrawDepth(draw, instance);
        DrawRun(draw, instance, 1);
    }

    void DrawRun(in MeshDraw draw, int firstInstance, int count)
    {
        m_device.Apply(draw.Material.State);
        draw.Shader.Use(m_device, draw.Material, draw.Renderer.OverridesOrNone);
        draw.Shader.SetMesh(draw.Mesh.BoundsOf(draw.SubMesh), draw.Renderer.ReceivesShadows);
        draw.Mesh.Bind(m_device, m_instanceBuffer, sizeof(MeshInstance), firstInstance);
        draw.Mesh.DrawInstances(m_device, draw.Mesh.GetSubMesh(draw.SubMesh), count);
    }

    /// <summary>Depth pre-pass for a fading body, so that only its nearest surface shows.</summary>
    void DrawDepth(in MeshDraw draw, int instance)
    {
        m_device.Apply(new DrawState(Depth: DepthMode.TestAndWrite, Cull: draw.Material.Cull, WritesColor: false));
        draw.Shader.UseForDepth(m_viewProjection, draw.Mesh.BoundsOf(draw.SubMesh));
        draw.Mesh.Bind(m_device, m_instanceBuffer, sizeof(MeshInstance), instance);
        draw.Mesh.DrawInstances(m_device, draw.Mesh.GetSubMesh(draw.SubMesh), 1);
    }
}

/// <summary>A mesh's level of detail at lean quality, which spends more draw calls to shade fewer pixels.</summary>
/// <param name="IsCoarse">The object is small enough for its coarse mesh.</param>
/// <param name="Depth">
/// Distance to the object's far end, in whole units; sorts floors and backdrops after what is in front.
/// </param>
readonly record struct MeshDetail(bool IsCoarse, byte Depth)
{
    const float CoarsePixels = 80;

    /// <summary>The last value is the pixels that a unit covers at a distance of one unit.</summary>
    public static MeshDetail Of(in Bounds bounds, in Matrix4x4 viewProjection, float pixelsAUnit)
    {
        // The middle one of the three sides counts: a long post has no more to show than a short one.
        var size = bounds.Size;
        float across = MathF.Max(MathF.Min(size.X, size.Y), MathF.Min(MathF.Max(size.X, size.Y), size.Z));
        float distance = Vector4.Transform(bounds.Center, viewProjection).W;
        return new MeshDetail(across * pixelsAUnit < CoarsePixels * distance, (byte)Math.Clamp(distance + size.Z / 2, 0, 255));
    }
}
