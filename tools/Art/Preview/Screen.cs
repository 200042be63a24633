/*
 * Draws atlas sprites on a canvas from their textures and XML descriptions. Sprite and Icon take a
 * path of the form atlas/name and a centre; Icon works out a size and calls Sprite, which goes
 * through Draw. Draw asks Find for the measures, and Find goes through Atlas, which loads an atlas
 * at its first use and keeps it as long as the Screen lives. Borders and outsets are in texture
 * pixels, in the order left, bottom, right, top.
 */
using System.Globalization;
using System.Xml.Linq;
using Art.Look;
using SkiaSharp;

namespace Art.Preview;

/// <summary>Draws finished sprites the way the game does: laid out by their body, sliced by their borders.</summary>
sealed class Screen(SKCanvas canvas)
{
    readonly Dictionary<string, (SKImage Texture, XElement[] Sprites)> m_atlases = [];

    public SKCanvas Canvas => canvas;

    public void Sprite(string path, float x, float y, float width, float height, SKColor? tint = null, float turn = 0) =>
        canvas.At(x, y, () => Draw(path, Shapes.Around(0, 0, width, height), tint), turn);

    /// <summary>An icon as large as fits, in its own proportions.</summary>
    public void Icon(string path, float x, float y, float size, float turn = 0)
    {
        var (_, area, _, outset, _) = Find(path);
        float width = area.Width - outset[0] - outset[2], height = area.Height - outset[1] - outset[3];
        // The longer side of the body becomes size: 200 by 100 at size 130 gives 130 by 65.
        float fit = size / Math.Max(width, height);
        Sprite(path, x, y, width * fit, height * fit, null, turn);
    }

    public IEnumerable<string> Names(string atlas) => Atlas(atlas).Sprites.Select(sprite => (string)sprite.Attribute("name")!);

    void Draw(string path, SKRect body, SKColor? tint)
    {
        var (texture, area, border, outset, scale) = Find(path);
        using var paint = new SKPaint();
        if (tint is { } colour) paint.ColorFilter = SKColorFilter.CreateBlendMode(colour, SKBlendMode.Modulate);
        bool sliced = border.Any(side => side > 0);
        // The body is the area without its outsets, so the scale is measured on that, and the
        // outsets are drawn outside the given body.
        float x = body.Width / (area.Width - outset[0] - outset[2]), y = body.Height / (area.Height - outset[1] - outset[3]);
        // Sliced corners get one scale for both directions. With scale 2, borders of 40, no
        // outsets and enough height, they are drawn at 1/2 while the body is at least 40 wide. At
        // 30 wide Fit gives 30/80, so two corners of 15 meet and the middle vanishes.
        if (sliced) x = y = Math.Min(1 / scale, Fit(body, border, outset));
        var to = new SKRect(
            body.Left - outset[0] * x, body.Top - outset[3] * y, body.Right + outset[2] * x, body.Bottom + outset[1] * y);

        float[] fromX = [area.Left, area.Left + border[0], area.Right - border[2], area.Right];
        // Image y runs down, so the top edge uses index 3 and the foot index 1.
        float[] fromY = [area.Top, area.Top + border[3], area.Bottom - border[1], area.Bottom];
        float[] toX = [to.Left, to.Left + border[0] * x, to.Right - border[2] * x, to.Right];
        float[] toY = [to.Top, to.Top + border[3] * y, to.Bottom - border[1] * y, to.Bottom];
        for (int row = 0; row < 3; row++)
        {
            for (int column = 0; column < 3; column++)
            {
                var from = new SKRect(fromX[column], fromY[row], fromX[column + 1], fromY[row + 1]);
                // Without borders the outer slices are empty and only the middle one is drawn,
                // which then stretches the whole sprite.
                if (from.Width <= 0 || from.Height <= 0) continue;
                var part = new SKRect(toX[column], toY[row], toX[column + 1], toY[row + 1]);
                canvas.DrawImage(texture, from, part, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear), paint);
            }
        }
    }

    /// <summary>Borders that don't fit shrink proportionally, so that round ends stay round.</summary>
    static float Fit(SKRect body, float[] border, float[] outset) => Math.Min(
        body.Width / Math.Max(1, border[0] + border[2] - outset[0] - outset[2]),
        body.Height / Math.Max(1, border[1] + border[3] - outset[1] - outset[3]));

    (SKImage Texture, SKRect Area, float[] Border, float[] Outset, float Scale) Find(string path)
    {
        string atlas = path[..path.IndexOf('/')], name = path[(atlas.Length + 1)..];
        var loaded = Atlas(atlas);
        var sprite = loaded.Sprites.FirstOrDefault(s => (string?)s.Attribute("name") == name)
            ?? throw new KeyNotFoundException($"No sprite is called {path}.");
        float[] area = Numbers(sprite, "area");
        return (loaded.Texture, Shapes.Box(area[0], area[1], area[2], area[3]),
            Numbers(sprite, "border"), Numbers(sprite, "outset"), (float?)sprite.Attribute("scale") ?? 1);
    }

    (SKImage Texture, XElement[] Sprites) Atlas(string name)
    {
        if (!m_atlases.TryGetValue(name, out var atlas)) m_atlases[name] = atlas = Load(name);
        return atlas;
    }

    static (SKImage, XElement[]) Load(string atlas)
    {
        string file = Path.Combine(Folders.Content, "art", atlas);
        return (SKImage.FromEncodedData(file + ".png"), [.. XElement.Load(file + ".xml").Elements()]);
    }

    /// <summary>
    /// A missing attribute counts as four zeros. The culture is fixed, so a decimal point reads
    /// alike whatever the machine's settings.
    /// </summary>
    static float[] Numbers(XElement sprite, string attribute) =>
        ((string?)sprite.Attribute(attribute) ?? "0 0 0 0").Split(' ')
            .Select(n => float.Parse(n, CultureInfo.InvariantCulture)).ToArray();
}
