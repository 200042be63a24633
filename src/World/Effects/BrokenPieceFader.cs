using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>Fades bodies out. Their materials are replaced by transparent twins, which are cached per material.</summary>
public sealed class BrokenPieceFader
{
    static readonly Dictionary<(Material Source, bool WritesDepth), Material> s_twins = [];
    static readonly HashSet<Material> s_twinSet = [];
    static readonly HashSet<string> s_unsupportedShaders = [];
    static readonly List<MeshRenderer> s_renderers = new(8);

    readonly List<Entry> m_entries = new(8);

    /// <param name="piece">Only its own renderer is added, not its children's.</param>
    /// <param name="writeDepth">The nearest surface hides the others, so that no inside shows.</param>
    public void Add(SceneObject? piece, bool writeDepth)
    {
        if (piece != null) Add(piece.Get<MeshRenderer>(), writeDepth);
    }

    public void Add(MeshRenderer? renderer, bool writeDepth)
    {
        if (renderer == null) return;
        if (renderer.Shadows != ShadowMode.Only && !TakeTwins(renderer, writeDepth)) return;
        m_entries.Add(new Entry(renderer, renderer.Shadows));
    }

    /// <summary>Adds the renderers of an object and its descendants, active or not.</summary>
    public void AddHierarchy(SceneObject root, bool writeDepth)
    {
        s_renderers.Clear();
        root.GetAllBelow(s_renderers, includeInactive: true);
        foreach (var renderer in s_renderers) Add(renderer, writeDepth);
    }

    /// <param name="alpha">1 is opaque.</param>
    /// <param name="shadowCutoffAlpha">
    /// Below it the shadow is switched off. Shadows can't fade, so 0 keeps them to the end.
    /// </param>
    public void SetAlpha(float alpha, float shadowCutoffAlpha)
    {
        alpha = Math.Clamp(alpha, 0, 1);
        bool throwsShadow = shadowCutoffAlpha <= alpha;
        foreach (var (renderer, shadows) in m_entries)
        {
            if (renderer == null) continue;
            if (shadows == ShadowMode.Only)
            {
                renderer.Enabled = throwsShadow;
                continue;
            }

            renderer.Opacity = alpha;
            renderer.Shadows = throwsShadow ? shadows : ShadowMode.Off;
        }
    }

    /// <summary>The transparent twin of a material; null if its shader has no colour that could fade.</summary>
    public static Material? GetTransparentTwin(Material? source, bool writeDepth)
    {
        if (source == null || s_twinSet.Contains(source)) return source;
        if (s_twins.TryGetValue((source, writeDepth), out var known) && known != null) return known;
        if (!source.Values.Has(Material.ColorValue))
        {
            if (s_unsupportedShaders.Add(source.Shader))
                Log.Warning($"[BrokenPieceFader] Shader '{source.Shader}' has no _Color — "
                    + $"pieces using '{source.Name}' will shrink without fading.", source);
            return null;
        }

        var twin = new Material(source)
        {
            Name = source.Name + (writeDepth ? " (fade)" : " (fade, no depth write)"),
            Blend = source.Blend == BlendMode.None ? BlendMode.Normal : source.Blend,
            WritesDepth = writeDepth,
        };
        s_twins[(source, writeDepth)] = twin;
        s_twinSet.Add(twin);
        return twin;
    }

    static bool TakeTwins(MeshRenderer renderer, bool writeDepth)
    {
        var materials = (Material[])renderer.Materials.Clone();
        bool isAny = false;
        for (int i = 0; i < materials.Length; i++)
        {
            var twin = GetTransparentTwin(materials[i], writeDepth);
            if (twin == null) continue;
            materials[i] = twin;
            isAny = true;
        }

        if (isAny) renderer.Materials = materials;
        return isAny;
    }

    /// <param name="Shadows">The shadow mode before the fade.</param>
    readonly record struct Entry(MeshRenderer Renderer, ShadowMode Shadows);
}
