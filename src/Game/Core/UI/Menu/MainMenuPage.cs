using Engine.UI;

namespace Core.UI;

/// <summary>Marks the rectangle of a page that the pager moves. Drags on the page turn the pages.</summary>
public sealed class MainMenuPage : MainMenuSwipeSurface
{
    [Authored] public MenuPage Page { get; private set; }

    public Rect Root => Rect.Of(Owner)!;
}
