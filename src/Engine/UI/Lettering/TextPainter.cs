using System.Numerics;
using Engine.Maths;
using Engine.UI.Fonts;
using Engine.UI.Painting;

namespace Engine.UI.Lettering;

/// <summary>
/// Makes the quads of a text: first the outlines and shadows of all letters, so that none covers a neighbour, then the letters.
/// </summary>
readonly ref struct TextPainter(QuadList quads, TextLayout layout, TextStyle style, Color color)
{
    /// <summary>Room around the ink of a letter for its smooth edge.</summary>
    const float SmoothMargin = 1.5f / DistanceField.EmSize;

    static readonly Vector2 s_pageSize = new(GlyphPage.Width, GlyphPage.Height);

    public void Draw()
    {
        if (style.HasRim)
        {
            var rim = MakeRim();
            foreach (ref var character in layout.Characters)
            {
                if (character.IsVisible) AddRim(ref character, rim);
            }
        }

        foreach (ref var character in layout.Characters)
        {
            if (character.IsVisible) AddLetter(ref character);
        }
    }

    /// <summary>The rim's colour and lengths, as the shader takes them.</summary>
    CanvasVertex MakeRim()
    {
        return new CanvasVertex
        {
            Color = style.OutlineColor.WithAlpha(style.OutlineColor.A * color.A).ToRgba32(),
            Amounts = Share(style.Outline) | Share(style.Drop) << 8,
        };

        static uint Share(float length) =>
            (uint)Math.Clamp(MathF.Round(length * DistanceField.EmSize / DistanceField.Reach * 255), 0, 255);
    }

    void AddRim(ref TextCharacter character, in CanvasVertex rim)
    {
        ref readonly var glyph = ref layout.ElementOf(character).Glyph;
        var corners = quads.AddLetter(QuadKind.LetterRim);
        Stretch(corners, ref character, glyph, glyph.Cell);

        // An effect that fades a letter fades its outline, too.
        uint opacity = Math.Max(character.Colors[0] >> 24, character.Colors[1] >> 24) * 255 / Math.Max((uint)(color.A * 255), 1);
        foreach (ref var corner in corners)
        {
            corner.Color = opacity >= 255 ? rim.Color : rim.Color & 0xFFFFFF | (rim.Color >> 24) * opacity / 255 << 24;
            corner.Amounts = rim.Amounts;
        }
    }

    void AddLetter(ref TextCharacter character)
    {
        ref readonly var glyph = ref layout.ElementOf(character).Glyph;
        var corners = quads.AddLetter(QuadKind.Letter);
        Stretch(corners, ref character, glyph, glyph.Ink.Grown(SmoothMargin));
        for (int i = 0; i < 4; i++) corners[i].Color = character.Colors[i];
    }

    /// <summary>
    /// Lays a part of the glyph's field over the letter. The letter's vertices frame its ink, wherever they have been moved
    /// to; what lies beyond the ink is carried on from there.
    /// </summary>
    static void Stretch(Span<CanvasVertex> corners, ref TextCharacter character, in Glyph glyph, Area part)
    {
        var page = glyph.PageArea;
        for (int i = 0; i < 4; i++)
        {
            var corner = part.At(new Vector2(i >> 1, i is 1 or 2 ? 1 : 0));
            var ink = glyph.Ink.ShareOf(corner);
            var lower = Vector3.Lerp(character.Vertices[0], character.Vertices[3], ink.X);
            var upper = Vector3.Lerp(character.Vertices[1], character.Vertices[2], ink.X);
            corners[i].Position = Vector3.Lerp(lower, upper, ink.Y);
            corners[i].Texture = page.At(glyph.Cell.ShareOf(corner)) / s_pageSize;
        }
    }
}
