using Engine.UI;

namespace Core.UI;

/// <summary>Marks the rectangle of a page that the pager moves. Drags on the page turn the pages.</summary>
public sealed class MainMenuPage : MainMenuSwipeSurface
{
    [Authored] public MenuPage Page { get; private set; }

    public Rect Root => Rect.Of(Owner)!;
}

/// <summary>The menu's pages from left to right; the numbers are their positions in the pager.</summary>
public enum MenuPage
{
    Shop = 0,
    Home = 1,
    Leaderboard = 2,
}
