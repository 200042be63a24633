using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.UI;

namespace Core.UI;

/// <summary>
/// Shows a figure of sprite renderers within a canvas, in the canvas's order and under its masks. While the view is enabled,
/// each renderer below the stage is hidden from the cameras and a graphic follows it.
/// </summary>
public sealed class SpriteRendererCanvasView : Component
{
    /// <summary>Lies within the canvas and is laid out in its units.</summary>
    [Authored] SceneObject? m_stage;

    [Authored] Color m_color = Color.White;

    readonly List<SpriteRendererGraphic> m_graphics = [];
    readonly List<SceneObject> m_spawned = [];
    readonly List<SpriteMask> m_disabledMasks = [];

    public SceneObject? Stage { get => m_stage; set { if (Set(ref m_stage, value)) Rebuild(); } }

    public override void OnEnable() => Build();

    public override void OnLateUpdate()
    {
        foreach (var graphic in m_graphics)
        {
            if (graphic != null) graphic.Refresh();
        }
    }

    public override void OnDisable() => RemoveCopies();

    public void Rebuild()
    {
        RemoveCopies();
        if (IsActiveAndEnabled) Build();
    }

    void Build()
    {
        if (m_stage == null) return;
        var mask = TakeOverMasks(m_stage);
        var entries = m_stage.GetAllBelow<SpriteRenderer>(includeInactive: true)
            .Select(renderer => (Renderer: renderer, Key: SortKeyOf(renderer)))
            .OrderBy(entry => entry.Key, Comparer<(int, int)[]>.Create(static (a, b) => a.AsSpan().SequenceCompareTo(b)));

        // An unmasked sprite ends a mask group, so that the copies keep their order.
        SceneObject? group = null;
        foreach (var (renderer, key) in entries)
        {
            if (mask == null || renderer.MaskInteraction == MaskInteraction.None || !IsInMaskRange(mask, key[0])) group = null;
            else if (group == null) group = CreateMaskGroup(mask);
            var graphic = Spawn(renderer.Owner.Name, group != null ? group : Owner).Add<SpriteRendererGraphic>();
            (graphic.Source, graphic.Color) = (renderer, m_color);
            graphic.InvertMask = group != null && renderer.MaskInteraction == MaskInteraction.VisibleOutside;
            renderer.IsHiddenFromCameras = true;
            m_graphics.Add(graphic);
        }
    }

    void RemoveCopies()
    {
        foreach (var graphic in m_graphics)
        {
            if (graphic.Source != null) graphic.Source.IsHiddenFromCameras = false;
        }

        foreach (var mask in m_disabledMasks.Where(static mask => mask != null)) mask.Enabled = true;
        foreach (var spawned in m_spawned.Where(static spawned => spawned != null)) spawned.Destroy();
        m_graphics.Clear();
        m_disabledMasks.Clear();
        m_spawned.Clear();
    }

    /// <summary>Switches the stage's masks off, and gives the one that is copied.</summary>
    SpriteMask? TakeOverMasks(SceneObject stage)
    {
        var masks = stage.GetAllBelow<SpriteMask>(includeInactive: true);
        if (masks.Count > 1)
        {
            Log.Warning($"[SpriteRendererCanvasView] {Owner.Name}: {masks.Count} SpriteMasks under the stage; " +
                $"only '{masks[0].Owner.Name}' is replicated.", this);
        }

        m_disabledMasks.AddRange(masks.Where(static mask => mask.Enabled));
        foreach (var mask in m_disabledMasks) mask.Enabled = false;
        return masks.FirstOrDefault();
    }

    /// <summary>Layer and order of each sorting group around the renderer, from the outermost, and then its own.</summary>
    static (int Layer, int Order)[] SortKeyOf(SpriteRenderer renderer)
    {
        var key = new Stack<(int, int)>([(renderer.SortingLayer, renderer.SortingOrder)]);
        for (var part = renderer.Owner; part != null; part = part.Parent)
        {
            if (!part.TryGet<SortingGroup>(out var group)) continue;
            key.Push((group.SortingLayer, group.SortingOrder));
            if (group.AtRoot) break;
        }

        return [.. key];
    }

    static bool IsInMaskRange(SpriteMask mask, (int Layer, int Order) place) => !mask.HasRange
        || (place.CompareTo((mask.BackLayer, mask.BackOrder)) >= 0 && place.CompareTo((mask.FrontLayer, mask.FrontOrder)) <= 0);

    SceneObject CreateMaskGroup(SpriteMask mask)
    {
        var (sprite, renderer) = (mask.ShapeSprite, mask.ShapeRenderer);
        var size = renderer != null ? renderer.Size : sprite != null ? sprite.Size : Vector2.One;
        var centre = Vector2.Zero;
        var scale = Vector2.Abs(
            mask.Owner.LossyScale.AsVector2() / new Vector2(NonZero(Owner.LossyScale.X), NonZero(Owner.LossyScale.Y)));
        var group = Spawn("MaskGroup", Owner);
        var image = group.Add<Image>();
        if (sprite != null)
        {
            // Units per design pixel: the border of a sliced or tiled renderer keeps its own size.
            bool keepsBorder = renderer != null && renderer.DrawMode != SpriteDrawMode.Simple;
            var unit = keepsBorder && sprite.Border != default ? new Vector2(1 / sprite.PixelsPerUnit) : size / sprite.DesignSize;
            image.BorderScale = MathF.Min(unit.X * scale.X, unit.Y * scale.Y);

            // An image's rim and shadow lie outside its rectangle, a renderer's within its size.
            var outset = sprite.DesignOutset;
            var (low, high) = (new Vector2(outset.X, outset.Y) * unit, new Vector2(outset.Z, outset.W) * unit);
            centre = (new Vector2(0.5f) - sprite.Pivot) * size + (low - high) / 2;
            size -= low + high;
        }

        (image.Rect.Size, image.Sprite, image.CatchesTouches) = (size * scale, sprite, false);
        group.LocalPosition = Owner.ToLocal(mask.Owner.ToWorld(new Vector3(centre, 0))) with { Z = 0 };
        group.Rotation = mask.Owner.Rotation;
        var stencil = group.Add<Mask>();
        (stencil.ShowsImage, stencil.FullOpacity) = (false, mask.AlphaCutoff);
        return group;
    }

    SceneObject Spawn(string name, SceneObject parent)
    {
        var spawned = new SceneObject(name, parent) { Layer = Owner.Layer };
        spawned.Add<Rect>().Size = Vector2.Zero;
        m_spawned.Add(spawned);
        return spawned;
    }

    static float NonZero(float value) => MathF.Abs(value) <= 1e-6f ? 1 : value;
}
