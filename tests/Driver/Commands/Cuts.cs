using System.Numerics;
using System.Runtime.CompilerServices;
using Core;
using Core.UI;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Painting;
using Engine.UI.Widgets;

namespace Driver;

/// <summary>
/// Lists what changes suddenly while the script goes on: whatever appears, vanishes, jumps or takes another look from one frame to the
/// next. It looks at the objects, so nothing has to be drawn, and what something else covers is listed too.
/// </summary>
sealed class Cuts
{
    /// <summary>The least change of the opacity, the smallest area in pixels and the shortest jump that an eye notices.</summary>
    const float Fading = 0.4f, Small = 500, Jump = 14;

    const int MostNames = 5;

    static readonly ConditionalWeakTable<Graphic, string> s_names = [];

    readonly Session m_session;
    readonly StreamWriter m_list;
    readonly int m_frames;
    Dictionary<Graphic, Seen> m_before = [], m_earlier = [];
    int m_frame;

    public Cuts(Session session, string name, double seconds)
    {
        (m_session, m_frames) = (session, Session.FramesIn(seconds));
        m_list = new StreamWriter(Path.Combine(session.Output, name + ".txt"));
        session.FrameRan += Look;
        session.Ending += End;
    }

    void Look()
    {
        if (++m_frame >= m_frames) End();

        // A part's look can be kept only if it was made.
        Sheets.Update();
        var now = new Dictionary<Graphic, Seen>();
        foreach (var graphic in Scenes.FindComponents<Graphic>())
        {
            if (Seen.Of(graphic) is { Alpha: > 0 } seen) now[graphic] = seen;
        }

        var changes = new List<(float Area, string What)>();
        if (!IsCovered())
        {
            foreach (var (graphic, seen) in now)
            {
                var before = m_before.GetValueOrDefault(graphic);
                if (seen.Area < Small || !seen.IsInWindow || IsSoft(graphic)) continue;
                if (seen.Alpha - before.Alpha > Fading) changes.Add((seen.Area, "+" + NameOf(graphic)));
                else if (before.Alpha - seen.Alpha > Fading) changes.Add((seen.Area, "-" + NameOf(graphic)));
                else if (seen.Look != before.Look && seen.Alpha > Fading)
                    changes.Add((seen.Area, "~" + NameOf(graphic)));
                else if (m_earlier.TryGetValue(graphic, out var earlier) && seen.Alpha > Fading
                    && Vector2.Distance(seen.Center, before.Center) is > Jump and var step
                    && Vector2.Distance(earlier.Center, before.Center) < step / 8) changes.Add((seen.Area, ">" + NameOf(graphic)));
            }

            foreach (var (graphic, before) in m_before)
            {
                if (before.Alpha > Fading && before.Area > Small && before.IsInWindow && !now.ContainsKey(graphic) && !IsSoft(graphic))
                    changes.Add((before.Area, "-" + before.Name));
            }
        }

        (m_earlier, m_before) = (m_before, now);
        if (changes.Count == 0) return;
        var names = changes.OrderByDescending(static change => change.Area).Select(static change => change.What).Distinct().ToList();
        names.RemoveAll(name => names.Exists(above => name.StartsWith(above + "/")));
        m_list.WriteLine($"{m_frame * Session.FrameSeconds:0.00} s, {changes.Sum(static change => change.Area):0} px, {names.Count}: "
            + string.Join("  ", names.Take(MostNames)));
        m_list.Flush();
    }

    static bool IsCovered() =>
        LoadingScreen.CoversAll || (UIController.Instance is var hub && hub != null && hub.PastPicture.Owner.IsActive);

    /// <summary>Its old look still fades over it, or it answers a finger.</summary>
    static bool IsSoft(Graphic graphic)
    {
        if (graphic == null) return false;
        if (graphic is PastLook) return true;
        var control = graphic.Owner.GetAbove<Control>();
        if ((control != null && control.State.IsPressed) || IsPastLook(graphic.Owner, 0)) return true;
        for (var o = graphic.Owner; o.Parent != null; o = o.Parent)
        {
            if (IsPastLook(o.Parent, o.SiblingIndex + 1)) return true;
        }

        return false;
    }

    static bool IsPastLook(SceneObject parent, int place) =>
        place < parent.ChildCount && parent.Child(place).Name == nameof(PastLook);

    static string NameOf(Graphic graphic) => s_names.GetValue(graphic, static graphic => ObjectFinder.PathOf(graphic.Owner));

    void End()
    {
        m_session.FrameRan -= Look;
        m_session.Ending -= End;
        m_list.Dispose();
    }

    readonly record struct Seen(float Alpha, Vector2 Center, float Area, bool IsInWindow, object? Look, string Name)
    {
        public static Seen Of(Graphic graphic)
        {
            if (!graphic.IsActiveAndEnabled || graphic.IsCulled) return default;
            float alpha = graphic.Color.A * graphic.RenderedAlpha * CanvasGroup.AlphaOf(graphic.Owner);
            if (alpha < 0.02f || !OnScreen.IsShown(graphic.Rect)) return default;
            var area = OnScreen.AreaOf(graphic.Rect);
            object? look = graphic switch
            {
                Image image => image.Sprite,
                Text text => text.Style,
                _ => null,
            };
            return new Seen(alpha, area.Center, area.Width * area.Height, area.Overlaps(OnScreen.Window), look, NameOf(graphic));
        }
    }
}
