namespace Engine.UI.Fonts;

/// <summary>A font's heights as fractions of its size, measured up from the baseline; the descent is measured down.</summary>
public readonly record struct FontMetrics(
    float Ascent, float Descent, float CapHeight, float StrikePosition, float StrikeThickness);
