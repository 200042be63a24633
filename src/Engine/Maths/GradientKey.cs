namespace Engine.Maths;

/// <summary>A colour at a time from 0 to 1.</summary>
public readonly record struct GradientKey(float Time, Color Color);
