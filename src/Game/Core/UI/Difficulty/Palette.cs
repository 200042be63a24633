namespace Core.UI.Palettes;

/// <summary>Says what something looks like on levels of each difficulty.</summary>
public abstract class Palette : DataAsset;
