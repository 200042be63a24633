namespace Foundation.Haptics;

/// <summary>Asks a device to play a rendered timeline many times at once, as a stress test of its motor.</summary>
public sealed record ExhaustiveHapticMessage(HapticTimelineRender? Render, int Count);
