namespace Core.UI;

/// <summary>The menu's pages from left to right; the numbers are their positions in the pager.</summary>
public enum MenuPage
{
    Shop = 0,
    Home = 1,
    Leaderboard = 2,
}
