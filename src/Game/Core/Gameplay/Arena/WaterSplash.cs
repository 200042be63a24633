namespace Core.Gameplay;

/// <summary>The splash of something that falls into the water.</summary>
public sealed class WaterSplash : Component;
