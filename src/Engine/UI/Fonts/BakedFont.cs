namespace Engine.UI.Fonts;

/// <summary>A font's precomputed data: its metrics, and the glyphs of common characters.</summary>
sealed record BakedFont(string Path, FontMetrics Metrics, int[] CodePoints, Glyph[] Glyphs);
