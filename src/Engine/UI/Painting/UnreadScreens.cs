using Engine.Loop;
using Engine.Objects;

namespace Engine.UI.Painting;

/// <summary>
/// Screens that are on, but whose pictures are still being read. They aren't drawn yet, so that the game goes on meanwhile
/// instead of standing still. Touches already end at them, but press nothing.
/// </summary>
static class UnreadScreens
{
    /// <summary>Seconds after which a screen is drawn in any case, and the picture waits for what is missing.</summary>
    const double LongestWait = 1;

    static readonly List<(SceneObject Screen, double Since)> s_screens = [];

    public static void Add(SceneObject screen)
    {
        if (!Contains(screen)) s_screens.Add((screen, Time.UnscaledNow));
    }

    public static bool Contains(SceneObject o)
    {
        foreach (var (screen, _) in s_screens)
        {
            if (ReferenceEquals(screen, o)) return true;
        }

        return false;
    }

    /// <summary>The object stands on such a screen.</summary>
    public static bool Hide(SceneObject? o)
    {
        for (; s_screens.Count > 0 && o != null; o = o.Parent)
        {
            if (Contains(o)) return true;
        }

        return false;
    }

    public static void Clear() => s_screens.Clear();

    /// <summary>Called in each frame, drawn or not: starts reading what is missing, and lets go of screens that are complete.</summary>
    public static void Update()
    {
        for (int i = s_screens.Count - 1; i >= 0; i--)
        {
            var (screen, since) = s_screens[i];
            if (screen != null && screen.IsActive && Time.UnscaledNow - since < LongestWait && !IsRead(screen)) continue;
            s_screens.RemoveAt(i);
            Sheets.Forget();
        }
    }

    static bool IsRead(SceneObject o)
    {
        bool isRead = true;
        foreach (var component in o.Components)
        {
            if (component is not Graphic { IsRunning: true, IsCulled: false, RenderedAlpha: > 0 } graphic) continue;
            foreach (var texture in graphic.Quads.Textures)
            {
                if (texture == null) continue;

                // Also keeps what has been read, however much else there is.
                texture.ReadAhead();
                isRead &= texture.IsReady;
            }
        }

        foreach (var child in o.Children)
        {
            if (child.IsActive) isRead &= IsRead(child);
        }

        return isRead;
    }
}
