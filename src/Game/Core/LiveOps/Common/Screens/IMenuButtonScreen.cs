namespace Core.LiveOps;

/// <summary>A feature's screen that refreshes the feature's button in the menu.</summary>
public interface IMenuButtonScreen<TButton> where TButton : Component
{
    TButton? MenuButton { get; set; }
}
