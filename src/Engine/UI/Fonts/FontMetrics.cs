namespace Engine.UI.Fonts;

/// <summary>Heights of a font as shares of its size, from the baseline up; the descent is counted down.</summary>
public readonly record struct FontMetrics(
    float Ascent, float Descent, float CapHeight, float StrikePosition, float StrikeThickness);
