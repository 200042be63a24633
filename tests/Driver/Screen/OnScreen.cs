using System.Numerics;
using Engine.Input;
using Engine.Maths;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Painting;

namespace Driver;

/// <summary>Queries for which graphics are drawn, and where in the window.</summary>
static class OnScreen
{
    const float LeastAlpha = 0.02f;

    public static Area Window => new(Vector2.Zero, Screen.Size);

    /// <summary>The graphics that overlap the window, covered or not.</summary>
    public static IEnumerable<Graphic> Graphics() => Sheets.All.ToArray()
        .SelectMany(sheet => sheet.Entries).Select(entry => entry.Graphic)
        .Where(graphic => graphic.IsActiveAndEnabled && !graphic.IsCulled && IsShown(graphic.Rect)
            && graphic.Color.A * graphic.RenderedAlpha >= LeastAlpha && AreaOf(graphic.Rect).Grown(1).Overlaps(Window));

    /// <summary>The text as one types it: a space that holds a number together is a plain one.</summary>
    public static string Read(Text text) => text.Value.Replace('\u00A0', ' ');

    /// <summary>Neither faded out, shrunk to nothing nor clipped away.</summary>
    public static bool IsShown(Rect rect)
    {
        if (CanvasGroup.AlphaOf(rect.Owner) < LeastAlpha || rect.Owner.LossyScale is { X: 0 } or { Y: 0 }) return false;
        var area = AreaOf(rect).Grown(1);
        for (SceneObject? above = rect.Owner.Parent; above != null; above = above.Parent)
        {
            if (above.TryGet<Clip>(out var clip) && clip.Enabled && !AreaOf(clip.Rect, clip.Area).Overlaps(area)) return false;
        }

        return true;
    }

    public static Area AreaOf(Rect rect) => AreaOf(rect, rect.Area);

    /// <param name="part">In the rectangle's own space.</param>
    public static Area AreaOf(Rect rect, Area part)
    {
        Vector2[] corners = [part.Min, new(part.X, part.Max.Y), part.Max, new(part.Max.X, part.Y)];
        return corners.Select(corner => new Area(rect.ToScreen(corner), Vector2.Zero)).Aggregate((a, b) => a.With(b));
    }
}
