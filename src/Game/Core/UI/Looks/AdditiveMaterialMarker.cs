namespace Talven.Tools.SpriteUIConversion;

/// <summary>Marks a sprite or an effect that an <see cref="AdditiveMaterialApplier"/> above it turns into light.</summary>
public sealed class AdditiveMaterialMarker : Component;
