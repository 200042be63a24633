/*
 * Slides the menu pages and the backdrop sideways to match m_position. LayOut looks up each slot's
 * page, since side screens can appear late, and places it by its distance from the position; the
 * backdrop travels with the home slot. ResetLayout brings everything back to the centre. OnCreate
 * must have stored the backdrop's resting place before either runs.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.UI;

/// <summary>Where the pages and the backdrop stand for the pager's position.</summary>
public sealed partial class MainMenuPager
{
    /// <summary>Moves with the home page.</summary>
    [Authored] SpriteRenderer? m_background;

    [Authored] Camera? m_menuCamera;

    readonly MainMenuPage?[] m_pages = new MainMenuPage?[PageCount];

    /// <summary>By slot: the screen that was last searched for its page. Side screens are built when they first open.</summary>
    readonly SceneObject?[] m_searchedScreens = new SceneObject?[PageCount];

    /// <summary>
    /// Offsets are added to this resting place and not to the current position, so they don't
    /// accumulate.
    /// </summary>
    Vector3 m_backgroundBase;

    public override void OnCreate()
    {
        if (m_background != null) m_backgroundBase = m_background.Owner.Position;
    }

    void LayOut()
    {
        for (int slot = 0; slot < PageCount; slot++)
        {
            FindPage(slot);
            // At position 1.25, slot 1 stands a quarter page to the left and slot 2 three quarters
            // to the right. A foreign page stays centred.
            PlacePage(m_pages[slot], slot == m_foreignPage ? 0 : slot - m_position);
        }

        PlaceBackground(HomeSlot - m_position);
    }

    void ResetLayout()
    {
        foreach (var page in m_pages) PlacePage(page, 0);
        PlaceBackground(0);
    }

    void FindPage(int slot)
    {
        var screen = slot == HomeSlot ? m_hub.MainUI : SideScreen(slot).Existing;
        // Each screen is searched once, even if it has no page, so the warnings below aren't
        // repeated at every layout. A rebuilt screen is searched anew.
        if (screen == null || screen == m_searchedScreens[slot]) return;
        m_searchedScreens[slot] = screen;
        var page = m_pages[slot] = screen.GetBelow<MainMenuPage>(includeInactive: true);
        var expected = (MenuPage)slot;
        if (page == null) Log.Warning($"[MainMenuPager] {screen.Name} has no MainMenuPage — the {expected} page will not slide.");
        else if (page.Page != expected)
            Log.Warning($"[MainMenuPager] {screen.Name}'s MainMenuPage is set to {page.Page}, expected {expected}.");
    }

    static void PlacePage(MainMenuPage? page, float pagesToTheRight)
    {
        if (page == null || page.Root.Parent == null) return;
        var root = page.Root;
        float x = pagesToTheRight * root.Parent!.Width;
        // Writes only on a real change, and leaves the vertical position alone.
        if (!Mathx.Approximately(root.AnchoredPosition.X, x)) root.AnchoredPosition = root.AnchoredPosition with { X = x };
    }

    void PlaceBackground(float pagesToTheRight)
    {
        if (m_background == null) return;
        var position = m_backgroundBase + ScreenWidthAtBackground() * pagesToTheRight;
        if (m_background.Owner.Position != position) m_background.Owner.Position = position;
        // A whole page away or further, the backdrop isn't drawn.
        m_background.Enabled = MathF.Abs(pagesToTheRight) < 1;
    }

    /// <summary>From the screen's left edge to its right, in the world.</summary>
    Vector3 ScreenWidthAtBackground()
    {
        if (m_menuCamera == null) m_menuCamera = Camera.Main;
        if (m_menuCamera == null) return Vector3.Zero;
        // Under a perspective camera the visible width grows with distance, so it is measured at
        // the backdrop's own depth.
        float depth = m_menuCamera.DistanceOf(m_backgroundBase);
        return m_menuCamera.ViewportToWorld(new Vector3(1, 0, depth)) - m_menuCamera.ViewportToWorld(new Vector3(0, 0, depth));
    }
}
