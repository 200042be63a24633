using System.Numerics;
using System.Xml.Linq;
using SkiaSharp;

namespace Art.Atlas;

/// <summary>Packs sprites into the smallest texture that holds them, and writes it with the list of its sprites.</summary>
static class SpriteAtlas
{
    const int Spacing = 4;

    const int LargestSide = 2048;

    /// <param name="path">Under content/, without extension.</param>
    /// <param name="menuSprites">Names of the sprites that get a small texture of their own, PATH-menu.png.</param>
    public static void Write(string path, IEnumerable<Picture> pictures, params string[] menuSprites)
    {
        var sprites = pictures.AsParallel().AsOrdered().Select(SpriteMaker.Make).ToList();
        if (menuSprites.Except(sprites.Select(sprite => sprite.Name)).FirstOrDefault() is { } unknown)
            throw new InvalidOperationException($"{path} has no sprite \"{unknown}\".");
        var isOnMenu = sprites.ToLookup(sprite => menuSprites.Contains(sprite.Name));
        var entries = WritePage(path, [.. isOnMenu[false]]);
        if (menuSprites.Length > 0)
        {
            var menuEntries = WritePage(path + "-menu", [.. isOnMenu[true]]);
            menuEntries.ForEach(entry => entry.Add(new XAttribute("texture", path + "-menu.png")));
            entries.AddRange(menuEntries);
        }

        var list =
            new XElement("SpriteAtlas", new XAttribute("texture", path + ".png"), new XAttribute("pixelsPerUnit", 100), entries);
        File.WriteAllText(Path.Combine(Folders.Content, path + ".xml"), list + "\n");
    }

    static List<XElement> WritePage(string path, List<Sprite> sprites)
    {
        var (size, places) = Pack(sprites);
        using var texture = new SKBitmap(new SKImageInfo(size.Width, size.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        foreach (var sprite in sprites) Bleed.Copy(sprite.Pixels, texture, places[sprite], Spacing / 2);
        Bleed.Colour(texture);
        PictureFile.Write(path, texture);
        return [.. sprites.OrderBy(sprite => sprite.Name, StringComparer.Ordinal).Select(sprite => Entry(sprite, places[sprite]))];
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
            if (places.Count < sprites.Count) continue;

            // No width is a power of two: software OpenGL compiles a shader anew for each mix of such textures and others.
            int textureWidth = BitOperations.IsPow2(width) ? width + Spacing : width;
            return (new(textureWidth, (packer.Used + Spacing + 3) / 4 * 4), places);
        }
        throw new InvalidOperationException("The sprites need more than one texture; split the atlas.");
    }

    static XElement Entry(Sprite sprite, SKPointI place) => new("Sprite",
        new XAttribute("name", sprite.Name),
        new XAttribute("area", $"{place.X} {place.Y} {sprite.Pixels.Width} {sprite.Pixels.Height}"),
        sprite.Border == default ? null : new XAttribute("border", sprite.Border),
        sprite.Outset == default ? null : new XAttribute("outset", sprite.Outset),
        sprite.Scale == 1 ? null : new XAttribute("scale", sprite.Scale));
}
