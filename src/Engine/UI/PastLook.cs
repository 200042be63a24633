using System.Numerics;
using Engine.Loop;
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
            var past = new SceneObject(nameof(PastLook), holder).Add<PastLook>();
            past.m_kept.Add(graphic.Shown, graphic.Owner.LocalToWorld * past.Rect.Owner.WorldToLocal);
            (past.RenderedAlpha, past.Material, past.CatchesTouches) = (alpha, graphic.Material, false);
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
