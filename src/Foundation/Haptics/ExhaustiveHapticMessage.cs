namespace Foundation.Haptics;

/// <summary>Asks a device to play a render many times at once, to find out what its motor makes of it.</summary>
public sealed record ExhaustiveHapticMessage(HapticTimelineRender? Render, int Count);
