using System.Numerics;
using Core.Gameplay;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Boosters;

/// <summary>
/// A toy's glow shell: a copy of each of its meshes in the glow material, with sparkles. All shells share the material; per-toy
/// values go into the renderers' overrides.
/// </summary>
public sealed class ObstacleGlow : Component
{
    static readonly ShaderProperty s_intensity = new("_FairyIntensity");
    static readonly ShaderProperty s_center = new("_FairyCenter");
    static readonly ShaderProperty s_extents = new("_FairyExtents");
    static readonly ShaderProperty s_width = new("_FairyWidth");

    /// <summary>The first is the shell's own renderer; further ones are made when needed, and kept.</summary>
    readonly List<Part> m_parts = [];

    /// <summary>How many parts are in use.</summary>
    int m_lit;

    public MeshRenderer? Renderer => Get<MeshRenderer>();

    public bool IsUsable => Renderer != null && Renderer.Material != null;

    public static ObstacleGlow? Find(Obstacle toy) => RootOf(toy).GetBelow<ObstacleGlow>(includeInactive: true);

    /// <summary>Shells are added on demand: few toys of a level ever need one.</summary>
    public static void Attach(Obstacle toy, Material material)
    {
        if (Find(toy) != null) return;
        var shell = new SceneObject("Glow", RootOf(toy));
        shell.SetActive(false);
        AddShellRenderer(shell, material);
        shell.Add<ObstacleGlow>();
    }

    /// <summary>The meshes of a toy that are seen.</summary>
    public static List<MeshRenderer> VisualsOf(Obstacle toy) => RootOf(toy).GetAllBelow<MeshRenderer>().FindAll(static renderer =>
        renderer.Enabled && renderer.Mesh != null && renderer.Shadows != ShadowMode.Only
        && renderer.Owner.GetAbove<ObstacleGlow>(includeInactive: true) == null);

    /// <param name="particles">A template of sparkles, or null for none.</param>
    public void Show(IEnumerable<MeshRenderer> visuals, SceneObject? particles)
    {
        if (!IsUsable) return;
        m_lit = 0;
        foreach (var visual in visuals)
        {
            if (visual == null || visual.Mesh == null) continue;
            var part = PartAt(m_lit++);
            Place(part.Renderer.Owner, visual.Owner);
            Dress(part.Renderer, visual.Mesh, visual.Owner.LossyScale, intensity: 0);
            FitParticles(part, visual, particles);
        }

        ParkFrom(m_lit);
        if (m_lit > 0) Owner.SetActive(true);
    }

    public void Set(float intensity)
    {
        for (int i = 0; i < m_lit; i++) m_parts[i].Renderer.Overrides.Set(s_intensity, intensity);
    }

    public void Hide()
    {
        ParkFrom(m_lit = 0);
        Owner.SetActive(false);
    }

    internal static MeshRenderer AddShellRenderer(SceneObject shell, Material? material)
    {
        var renderer = shell.Add<MeshRenderer>();
        (renderer.Material, renderer.Shadows, renderer.ReceivesShadows) = (material, ShadowMode.Off, false);
        return renderer;
    }

    /// <summary>Sets up a renderer that has the glow material as the shell of a mesh.</summary>
    /// <param name="scale">The world scale of that mesh.</param>
    internal static void Dress(MeshRenderer shell, Mesh mesh, Vector3 scale, float intensity)
    {
        var material = shell.Material!;
        (shell.Mesh, shell.Enabled) = (mesh, true);
        if (shell.Materials.Length != mesh.SubMeshCount) shell.Materials = [.. Enumerable.Repeat(material, mesh.SubMeshCount)];
        // The shader pushes the surface outwards, so the culling bounds must grow too.
        var width = Divide(new Vector3(material.Values.GetFloat(s_width)), Vector3.Abs(scale));
        shell.LocalBounds = new Bounds(mesh.Bounds.Min - width, mesh.Bounds.Max + width);
        shell.Overrides.Set(s_center, new Vector4(mesh.Bounds.Center, 0));
        shell.Overrides.Set(s_extents, new Vector4(Vector3.Abs(mesh.Bounds.Extents * scale), 0));
        shell.Overrides.Set(s_intensity, intensity);
    }

    static SceneObject RootOf(Obstacle toy) => toy.RendererRoot != null ? toy.RendererRoot : toy.Owner;

    static void Place(SceneObject target, SceneObject source)
    {
        target.SetPlace(source.Position, source.Rotation);
        target.LocalScale = Divide(source.LossyScale, target.Parent != null ? target.Parent.LossyScale : Vector3.One);
    }

    static Vector3 Divide(Vector3 a, Vector3 b) => new(SafeDivide(a.X, b.X), SafeDivide(a.Y, b.Y), SafeDivide(a.Z, b.Z));

    static float SafeDivide(float a, float b) => MathF.Abs(b) > 0.0001f ? a / b : a;

    Part PartAt(int index)
    {
        if (index < m_parts.Count) return m_parts[index];
        var own = Renderer!;
        m_parts.Add(new Part(index == 0 ? own : AddShellRenderer(new SceneObject($"Part {index}", Owner), own.Material)));
        return m_parts[index];
    }

    void ParkFrom(int first)
    {
        foreach (var part in m_parts.Skip(first))
        {
            part.StopParticles();
            (part.Renderer.Mesh, part.Renderer.Enabled) = (null, false);
        }
    }

    public void PlayParticles()
    {
        for (int i = 0; i < m_lit; i++) m_parts[i].Systems.ForEach(static system => system.Play(withChildren: false));
    }

    public void StopParticles()
    {
        for (int i = 0; i < m_lit; i++) m_parts[i].StopParticles();
    }

    /// <summary>Sets the mesh of all particle systems that emit from one.</summary>
    internal static void EmitFrom(SceneObject effect, Mesh? mesh)
    {
        foreach (var system in effect.GetAllBelow<ParticleSystem>(includeInactive: true))
        {
            if (system.Effect != null && system.Effect.Shape.Kind == ParticleShapeKind.Mesh) system.OwnEffect().Shape.Mesh = mesh;
        }
    }

    void FitParticles(Part part, MeshRenderer visual, SceneObject? template)
    {
        if (part.Template != template)
        {
            if (part.Particles != null) part.Particles.Destroy();
            part.Template = template;
            // A sibling of the shell, not a child, so that the last sparkles outlive the glow.
            part.Particles = template != null ? template.Clone(Owner.Parent) : null;
            part.Systems = part.Particles != null ? part.Particles.GetAllBelow<ParticleSystem>(includeInactive: true) : [];
        }

        if (part.Particles == null) return;
        part.StopParticles(clear: true);
        Place(part.Particles, visual.Owner);
        EmitFrom(part.Particles, visual.Mesh);
    }

    /// <summary>The shell of one mesh, and its sparkles.</summary>
    sealed record Part(MeshRenderer Renderer)
    {
        public SceneObject? Template { get; set; }

        public SceneObject? Particles { get; set; }

        public List<ParticleSystem> Systems { get; set; } = [];

        public void StopParticles(bool clear = false)
        {
            foreach (var system in Systems)
            {
                if (system != null) system.Stop(withChildren: false, clear);
            }
        }
    }
}
