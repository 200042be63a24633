using System.Xml.Linq;
using SkiaSharp;

namespace Art.Atlas;

/// <summary>Packs sprites into the smallest texture that holds them, and writes it with the list of its sprites.</summary>
static class SpriteAtlas
{
    const int Spacing = 4;

    const int LargestSide = 2048;

    /// <param name="path">Under content/, without ending.</param>
    public static void Write(string path, IEnumerable<Picture> pictures)
    {
        var sprites = pictures.AsParallel().AsOrdered().Select(SpriteMaker.Make).ToList();
        var (size, places) = Pack(sprites);

        using var texture = new SKBitmap(new SKImageInfo(size.Width, size.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        foreach (var sprite in sprites) Bleed.Copy(sprite.Pixels, texture, places[sprite], Spacing / 2);
        Bleed.Colour(texture);

        PictureFile.Write(path, texture);
        File.WriteAllText(Path.Combine(Folders.Content, path + ".xml"), List(path, sprites, places) + "\n");
    }

    /// <summary>Tries ever wider textures until the sprites fill one that isn't much taller than wide.</summary>
    static (SKSizeI Size, Dictionary<Sprite, SKPointI> Places) Pack(List<Sprite> sprites)
    {
        var tallestFirst = sprites.OrderByDescending(s => s.Pixels.Height).ThenByDescending(s => s.Pixels.Width).ToList();
        for (int width = 256; width <= LargestSide; width += 256)
        {
            var packer = new Packer(width - Spacing, Math.Min(width * 5 / 4, LargestSide) - Spacing);
            var places = new Dictionary<Sprite, SKPointI>();
            foreach (var sprite in tallestFirst)
            {
                if (!packer.TryPlace(sprite.Pixels.Width + Spacing, sprite.Pixels.Height + Spacing, out var place)) break;
                places[sprite] = new(place.X + Spacing, place.Y + Spacing);
            }
            if (places.Count == sprites.Count) return (new(width, (packer.Used + Spacing + 3) / 4 * 4), places);
        }
        throw new InvalidOperationException("The sprites need more than one texture; split the atlas.");
    }

    static XElement List(string path, List<Sprite> sprites, Dictionary<Sprite, SKPointI> places) =>
        new("SpriteAtlas", new XAttribute("texture", path + ".png"), new XAttribute("pixelsPerUnit", 100),
            sprites.OrderBy(s => s.Name, StringComparer.Ordinal).Select(s => new XElement("Sprite",
                new XAttribute("name", s.Name),
                new XAttribute("area", $"{places[s].X} {places[s].Y} {s.Pixels.Width} {s.Pixels.Height}"),
                s.Border == default ? null : new XAttribute("border", s.Border),
                s.Outset == default ? null : new XAttribute("outset", s.Outset),
                s.Scale == 1 ? null : new XAttribute("scale", s.Scale))));
}
