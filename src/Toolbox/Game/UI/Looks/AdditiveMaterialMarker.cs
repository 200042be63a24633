namespace Talven.Tools.SpriteUIConversion;

/// <summary>
/// Marks a sprite or an effect that an <see cref="AdditiveMaterialApplier"/> above it gives the additive material.
/// </summary>
public sealed class AdditiveMaterialMarker : Component;
