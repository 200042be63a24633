using System.Numerics;
using Engine.Drawing;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Events;
using Engine.UI.Widgets;

namespace Driver;

/// <summary>Where an object is touched, and whether the touch would reach it.</summary>
static class TouchTarget
{
    /// <summary>The tap position of the first object of that name that a touch can reach.</summary>
    public static Vector2? FindFreePlace(string name) =>
        ObjectFinder.FindAll(name).Where(o => FindObstacle(o) == null).Select(o => (Vector2?)PlaceOf(o)).FirstOrDefault();

    /// <summary>Why <see cref="FindFreePlace"/> finds none.</summary>
    public static string Explain(string name) => ObjectFinder.FindAll(name) is { Count: > 0 } found
        ? string.Join(", ", found.Select(o => $"{ObjectFinder.PathOf(o)} {FindObstacle(o)}"))
        : $"no active object is named \"{name}\"";

    public static Vector2 PlaceOf(SceneObject o)
    {
        var rect = Rect.Of(o);
        if (rect != null) return rect.ToScreen(rect.Area.Center);
        var camera = Camera.Main;
        if (camera == null) throw new ScriptException("there is no camera that sees the object.");
        return camera.WorldToScreen(o.Position).AsVector2();
    }

    /// <summary>What blocks a touch from reaching the object; null if nothing does.</summary>
    public static string? FindObstacle(SceneObject target)
    {
        var place = PlaceOf(target);
        if (!OnScreen.Window.Contains(place)) return "is outside the window";
        var hit = TouchTest.Find(place);
        if (hit != null && !Reaches(hit.Owner, target)) return $"is covered by {ObjectFinder.PathOf(hit.Owner)}";
        if (Rect.Of(target) == null) return null;
        if (hit == null) return "takes no touches";
        var system = EventSystem.Current;
        if (system == null) return "can't be touched while no event system runs";
        var control = target.GetAbove<Control>();
        if (control is Button { HearsClicks: false }) return "waits until nobody taps";
        if (system.IsSecondClick(place)
            && (control is Toggle || system.LastClick.Target != PointerHandlers.Find(PointerAction.Click, hit.Owner)))
        {
            return "would take the touch for a double click";
        }

        return control != null && !(control.Enabled && control.IsInteractable) ? "is disabled" : null;
    }

    /// <summary>
    /// A button must receive the click itself. Any other target also counts as hit through its children or its button.
    /// </summary>
    static bool Reaches(SceneObject hit, SceneObject target)
    {
        var clicked = PointerHandlers.Find(PointerAction.Click, hit);
        var wanted = PointerHandlers.Find(PointerAction.Click, target);
        return (wanted != null && clicked == wanted) || (wanted != target && hit.IsBelow(target));
    }
}
