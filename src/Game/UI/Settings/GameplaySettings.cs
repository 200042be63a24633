namespace Core.UI;

/// <summary>The settings during a level. Its switches and its quit button act by themselves.</summary>
public sealed class GameplaySettings : Popup;
