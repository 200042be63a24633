using System.Numerics;
using System.Text.RegularExpressions;
using Engine.Input;
using Engine.Languages;
using Engine.Maths;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Events;
using Engine.UI.Widgets;

namespace Driver;

/// <summary>
/// Checks the screen for visual faults. Create it one frame before the check, so that it can ignore moving objects, which may be
/// outside the window.
/// </summary>
sealed partial class ScreenCheck
{
    /// <summary>
    /// The fraction of its size by which an object may stick out of the window, as a tab sunk into the edge does.
    /// </summary>
    const float Overhang = 0.1f;

    /// <summary>In pixels per frame.</summary>
    const float RestingStep = 0.5f;

    static readonly HashSet<string> s_missingKeys = [];

    readonly Dictionary<Rect, Vector2> m_placesBefore =
        Scenes.FindComponents<Rect>().ToDictionary(rect => rect, rect => rect.ToScreen(rect.Area.Center));

    public static void Connect() => Localization.TranslationNotFound += (_, key) => s_missingKeys.Add(key);

    public IEnumerable<string> FindFaults()
    {
        var buttons = Scenes.FindComponents<Control>().Where(control => control.IsActiveAndEnabled);
        return from part in OnScreen.Graphics().Concat<Component>(buttons)
               let fault = FindFault(part)
               where fault != null
               select $"{ObjectFinder.PathOf(part.Owner)} {fault}";
    }

    string? FindFault(Component part) => part switch
    {
        Text text => FindFault(text) is { } fault ? $"{fault}: \"{text.Value}\"" : null,
        Image image => LacksSprite(image) ? "has no sprite (a plain area names its color)" : null,
        Control control => FindFault(control),
        _ => null,
    };

    string? FindFault(Text text)
    {
        // What is being typed scrolls within its field.
        if (text.Value.Length == 0 || (text.Owner.GetAbove<TextInput>() != null && !text.HasMarkup)) return null;

        // Text without markup is a name or message from another player: it may contain anything, and end in an ellipsis.
        if (text.HasMarkup && IsRawKey(text.Value)) return "shows a raw key";
        if (text.HasMarkup && Placeholder().IsMatch(text.Value)) return "shows a placeholder";
        if (text.IsCut && (text.HasMarkup || text.Overflow != TextOverflow.Ellipsis)) return "is cut";
        if (text.RunsOver && text.Rect.Size is { X: > 0, Y: > 0 })
            return $"runs out of its box of {text.Rect.Width:0}x{text.Rect.Height:0}";
        var letters = OnScreen.AreaOf(text.Rect, text.Bounds);
        bool isAtEdge = letters.Overlaps(OnScreen.Window) && !Holds(OnScreen.Window, letters);
        return isAtEdge && StaysPut(text.Rect) ? "is cut by the window's edge" : null;
    }

    string? FindFault(Control control)
    {
        var rect = Rect.Of(control.Owner);
        if (rect == null || !control.IsInteractable || !CanvasGroup.TakesTouches(control.Owner)) return null;
        if (!OnScreen.IsShown(rect) || !StaysPut(rect)) return null;

        // A backdrop that takes taps is meant to reach beyond all edges.
        var area = OnScreen.AreaOf(rect);
        if (Holds(area, Screen.SafeArea) || Holds(Screen.SafeArea, area)) return null;
        return Holds(OnScreen.Window, area) ? "is outside the safe area" : "is outside the window";
    }

    /// <summary>The element isn't moving, and the player can't scroll it into view.</summary>
    bool StaysPut(Rect rect) =>
        m_placesBefore.TryGetValue(rect, out var before) && Vector2.Distance(before, rect.ToScreen(rect.Area.Center)) < RestingStep
        && (rect.Owner.Parent == null || rect.Owner.Parent.GetAbove<IDrag>() == null);

    static bool Holds(Area outer, Area inner)
    {
        var slack = inner.Size * Overhang;
        return Vector2.GreaterThanOrEqualAll(inner.Min + slack, outer.Min)
            && Vector2.LessThanOrEqualAll(inner.Max - slack, outer.Max);
    }

    /// <summary>True if it is drawn as an unintended blank box.</summary>
    static bool LacksSprite(Image image) =>
        image.Sprite == null && (!image.HasColor || image.KeepsAspect) && image.Material == null && image.Owner.Get<Mask>() == null;

    static bool IsRawKey(string text) =>
        KeyReference().IsMatch(text) || text.Split(' ', '\n').Any(s_missingKeys.Contains)
        || (text.AsSpan().ContainsAny('.', '_') && Localization.TryGet(text, out var entry) && entry.Text != text);

    [GeneratedRegex(@"^@[\w.-]+$")]
    private static partial Regex KeyReference();

    [GeneratedRegex(@"\{\w+(:[^}]*)?\}")]
    private static partial Regex Placeholder();
}
