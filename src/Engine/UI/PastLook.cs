using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;
using Engine.UI.Layout;
using Engine.UI.Painting;

namespace Engine.UI;

/// <summary>
/// What a part of a screen looked like, which fades away over what it has become. To be kept just before a change that the player would
/// see as a cut: one of colours or words, or of a part that goes.
/// </summary>
public sealed class PastLook : Graphic
{
    const float FadeSeconds = 0.15f;

    static readonly List<Graphic> s_seen = [];

    readonly QuadList m_kept = new();

    /// <summary>Keeps all that is seen of an object.</summary>
    public static void Keep(SceneObject part)
    {
        if (!part.IsActive || part.Parent == null || IsKeptAlready(part.Parent, part.SiblingIndex + 1)) return;
        s_seen.Clear();
        part.GetAllBelow(s_seen);
        Keep(s_seen, part.Parent, part.SiblingIndex + 1, moving: part);
    }

    /// <summary>Keeps a single graphic. What lies on it stays in front.</summary>
    public static void Keep(Graphic graphic)
    {
        if (!graphic.IsActiveAndEnabled || IsKeptAlready(graphic.Owner, 0)) return;
        s_seen.Clear();
        s_seen.Add(graphic);
        Keep(s_seen, graphic.Owner, 0, moving: null);
    }

    protected override void Draw(QuadList quads) => quads.Add(m_kept, Matrix4x4.Identity);

    /// <summary>Several may change the same part in one frame.</summary>
    static bool IsKeptAlready(SceneObject parent, int place) => place < parent.ChildCount
        && parent.Child(place).TryGet(out FadingPast? _) && parent.Child(place).Get<CanvasGroup>()!.Alpha >= 1;

    static void Keep(List<Graphic> seen, SceneObject parent, int place, SceneObject? moving)
    {
        SceneObject? holder = null;
        float opacity = CanvasGroup.AlphaOf(parent);
        foreach (var graphic in seen)
        {
            float alpha = graphic.RenderedAlpha * CanvasGroup.AlphaOf(graphic.Owner) / opacity;
            if (graphic.Sheet == null || graphic.Shown.Vertices.Length == 0 || graphic.IsCulled || !(alpha > 0)) continue;
            if (holder == null) holder = AddHolder(parent, place, moving);
            var past = new SceneObject(nameof(PastLook), PastClip.PlaceFor(graphic.Owner.Parent, holder)).Add<PastLook>();
            past.m_kept.Add(graphic.Shown, graphic.Owner.LocalToWorld * past.Rect.Owner.WorldToLocal);
            (past.RenderedAlpha, past.Material, past.MaskSide) = (alpha, graphic.Material, graphic.MaskSide);
            past.CatchesTouches = false;
        }

        seen.Clear();
    }

    static SceneObject AddHolder(SceneObject parent, int place, SceneObject? moving)
    {
        var holder = new SceneObject(nameof(PastLook), parent) { SiblingIndex = place };
        holder.Add<Rect>();
        holder.Add<LayoutElement>().IgnoreLayout = true;
        holder.Add<CanvasGroup>().BlocksTouches = false;
        holder.Add<FadingPast>().Follow(moving);
        return holder;
    }

    /// <summary>The shape that a clip within the part had, which cuts what is kept of the graphics below it.</summary>
    sealed class PastClip : Clip
    {
        Clip? m_source;
        Area m_area;
        MaskEntry m_shape;
        Texture? m_texture;

        internal override Area Area => m_area;

        /// <summary>Where the look of what lies in an object belongs: in the holder, within copies of all clips on the way there.</summary>
        public static SceneObject PlaceFor(SceneObject? o, SceneObject holder)
        {
            for (; o != null && o != holder.Parent; o = o.Parent)
            {
                if (o.TryGet(out Clip? clip) && clip.IsActiveAndEnabled) return Copy(clip, PlaceFor(o.Parent, holder));
            }

            return holder;
        }

        public override bool TakesTouch(Vector2 screenPoint) => true;

        internal override Texture? Describe(ref MaskEntry mask)
        {
            (mask.Shape, mask.Links, mask.Coordinates) = (m_shape.Shape, m_shape.Links, m_shape.Coordinates);
            (mask.Border, mask.TextureBorder) = (m_shape.Border, m_shape.TextureBorder);
            return m_texture;
        }

        static SceneObject Copy(Clip clip, SceneObject place)
        {
            if (place.ChildCount > 0 && place.Child(place.ChildCount - 1).TryGet(out PastClip? last) && last.m_source == clip)
                return last.Owner;

            var copy = new SceneObject(nameof(PastLook), place).Add<PastClip>();
            copy.Owner.SetPlace(clip.Owner.Position, clip.Owner.Rotation);
            copy.Owner.LocalScale = clip.Owner.LossyScale / place.LossyScale;
            (copy.m_source, copy.m_area) = (clip, clip.Area);
            copy.m_shape.Shape = new Vector4(clip.Area.Size / 2, 0, 0);
            copy.m_texture = clip.Describe(ref copy.m_shape);
            return copy.Owner;
        }
    }

    sealed class FadingPast : Component
    {
        SceneObject? m_part;

        /// <summary>A part that stays may move, as a button that springs back. One that goes leaves its look where it was.</summary>
        public void Follow(SceneObject? part)
        {
            m_part = part != null && part.IsActive ? part : null;
            if (m_part == null) return;
            (Owner.LocalPosition, Owner.LocalRotation, Owner.LocalScale) = (m_part.LocalPosition, m_part.LocalRotation, m_part.LocalScale);
        }

        public override void OnLateUpdate()
        {
            Follow(m_part);
            var group = Get<CanvasGroup>()!;
            group.Alpha -= Time.UnscaledDelta / FadeSeconds;
            if (group.Alpha <= 0) Owner.Destroy();
        }

        public override void OnDisable() => Owner.Destroy();
    }
}
