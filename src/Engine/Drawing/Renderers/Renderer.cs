using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Base of components that show something in the world.</summary>
public abstract class Renderer : Component
{
    Bounds m_bounds;
    Bounds? m_localBounds;
    bool m_boundsAreValid;
    int m_lastSeenFrame = -1;
    ShaderValues? m_overrides;
    Material? m_ownMaterial;
    SortingGroup? m_group;
    int m_groupVersion = -1;

    /// <summary>The first of <see cref="Materials"/>.</summary>
    [Authored]
    public Material? Material
    {
        get => Materials.Length > 0 ? Materials[0] : null;
        set => Materials = value == null ? [] : Materials.Length > 1 ? [value, .. Materials[1..]] : [value];
    }

    /// <summary>One for each part of the mesh; the last serves all that follow. They are shared with other renderers.</summary>
    [Authored] public Material[] Materials { get; set; } = [];

    [Authored] public int SortingLayer { get; set; }

    [Authored] public int SortingOrder { get; set; }

    [Authored] public MaskInteraction MaskInteraction { get; set; }

    /// <summary>The nearest running group, at or above the object.</summary>
    public SortingGroup? Group
    {
        get
        {
            int version = SceneObject.HierarchyVersion + SortingGroup.Version;
            if (version != m_groupVersion) m_group = SortingGroup.FindFor(Owner);
            m_groupVersion = version;
            return m_group;
        }
    }

    /// <summary>Values that replace those of the materials for this renderer alone.</summary>
    public ShaderValues Overrides => m_overrides ??= new ShaderValues();

    /// <summary>Some camera drew it in the last frame.</summary>
    public bool IsVisible => m_lastSeenFrame == CameraLoop.Frame;

    /// <summary>The box in the object's own space. Once set, it holds until set to null.</summary>
    public Bounds? LocalBounds
    {
        get => m_localBounds ?? Measure();
        set
        {
            m_localBounds = value;
            m_boundsAreValid = false;
        }
    }

    /// <summary>The box in the world.</summary>
    public Bounds Bounds
    {
        get
        {
            if (m_boundsAreValid && KeepsBounds) return m_bounds;
            m_boundsAreValid = true;
            return m_bounds = (m_localBounds ?? Measure()).Transform(Owner.LocalToWorld);
        }
    }

    /// <summary>False for renderers whose shape changes constantly, so that their bounds aren't cached.</summary>
    protected virtual bool KeepsBounds => true;

    internal ShaderValues? OverridesOrNone => m_overrides is { IsEmpty: false } ? m_overrides : null;

    public virtual float DistanceTo(Camera camera) => camera.DistanceOf(Bounds.Center);

    /// <summary>Makes the first material a copy of this renderer's own, if it isn't yet, and returns it.</summary>
    public Material OwnMaterial()
    {
        if (m_ownMaterial == null || m_ownMaterial != Material)
        {
            m_ownMaterial = new Material(Material!);
            Materials = [m_ownMaterial, .. Materials[1..]];
        }

        return m_ownMaterial;
    }

    internal override void OnMoved() => m_boundsAreValid = false;

    internal void MarkSeen() => m_lastSeenFrame = CameraLoop.Frame;

    /// <summary>Readies the batch for this renderer's quads.</summary>
    /// <param name="context">Of the camera that draws.</param>
    /// <param name="texture">White if missing.</param>
    /// <param name="material">If the renderer has none of its own.</param>
    protected void BeginQuads(in DrawContext context, Texture? texture, Material? material = null)
    {
        MarkSeen();
        context.Quads.Use(texture, Material != null ? Material : material, OverridesOrNone);
    }

    protected void ForgetBounds() => m_boundsAreValid = false;

    /// <summary>The box in the object's own space.</summary>
    protected abstract Bounds Measure();
}
