namespace Engine.UI.Fonts;

/// <summary>What was worked out beforehand about a font: its metrics, and the glyphs of common characters.</summary>
sealed record BakedFont(string Path, FontMetrics Metrics, int[] CodePoints, Glyph[] Glyphs);
