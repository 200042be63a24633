namespace Core.UI;

/// <summary>Marks a label of a menu button's collect effect, which its column lifts out of the clipping pill.</summary>
public sealed class CollectFxLabel : Component;
