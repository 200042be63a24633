using System.Numerics;
using System.Xml.Linq;
using SkiaSharp;

namespace Art.Atlas;

/// <summary>Packs sprites into the smallest texture that holds them, and writes it with the list of its sprites.</summary>
static class SpriteAtlas
{
    /// <summary>
    /// A texel of the coarsest mip level that the game loads. Each sprite has a cell of whole texels to itself, and begins in the
    /// middle of the first one: so filtering blends no neighbour into its edge, however small it is drawn.
    /// </summary>
    const int Texel = 8;

    const int LargestSide = 2304;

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
        var (size, cells) = Pack(sprites);
        using var texture = new SKBitmap(new SKImageInfo(size.Width, size.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        foreach (var (sprite, cell) in cells) Bleed.Copy(sprite.Pixels, texture, PlaceIn(cell, sprite), cell);
        Bleed.Colour(texture);
        PictureFile.Write(path, texture);
        return
        [
            .. sprites.OrderBy(sprite => sprite.Name, StringComparer.Ordinal)
                .Select(sprite => Entry(sprite, PlaceIn(cells[sprite], sprite))),
        ];
    }

    /// <summary>The body begins at an even pixel, so that its rim is as sharp at half the size.</summary>
    static SKPointI PlaceIn(SKRectI cell, Sprite sprite) =>
        new(cell.Left + Texel / 2 + sprite.Outset.Left % 2, cell.Top + Texel / 2 + sprite.Outset.Top % 2);

    /// <summary>Tries all widths for the smallest texture.</summary>
    static Page Pack(List<Sprite> sprites)
    {
        var tallestFirst = sprites.OrderByDescending(s => s.Pixels.Height).ThenByDescending(s => s.Pixels.Width).ToList();
        return Enumerable.Range(1, LargestSide / Texel)
            .Select(width => TryPack(tallestFirst, width))
            .OfType<Page>()
            .MinBy(page => page.Size.Width * page.Size.Height)
            ?? throw new InvalidOperationException("The sprites need more than one texture; split the atlas.");
    }

    /// <param name="width">In texels, as the packer counts.</param>
    static Page? TryPack(List<Sprite> sprites, int width)
    {
        var packer = new Packer(width);
        var cells = new Dictionary<Sprite, SKRectI>();
        foreach (var sprite in sprites)
        {
            var size = new SKSizeI(TexelsFor(sprite.Pixels.Width), TexelsFor(sprite.Pixels.Height));
            if (!packer.TryPlace(size, out var place)) return null;
            cells[sprite] = SKRectI.Create(place.X * Texel, place.Y * Texel, size.Width * Texel, size.Height * Texel);
        }

        var page = new Page(new(SideOf(width), SideOf(packer.Used)), cells);
        return Math.Max(page.Size.Width, page.Size.Height) <= LargestSide ? page : null;
    }

    /// <summary>With at least half a texel on each side, and a pixel to spare.</summary>
    static int TexelsFor(int pixels) => pixels / Texel + 2;

    /// <summary>Never a power of two: software OpenGL compiles a shader anew for each mix of such textures and others.</summary>
    static int SideOf(int texels) => (BitOperations.IsPow2(texels) ? texels + 1 : texels) * Texel;

    static XElement Entry(Sprite sprite, SKPointI place) => new("Sprite",
        new XAttribute("name", sprite.Name),
        new XAttribute("area", $"{place.X} {place.Y} {sprite.Pixels.Width} {sprite.Pixels.Height}"),
        sprite.Border == default ? null : new XAttribute("border", sprite.Border),
        sprite.Outset == default ? null : new XAttribute("outset", sprite.Outset),
        sprite.Scale == 1 ? null : new XAttribute("scale", sprite.Scale));

    /// <summary>A texture's size and the cell of each sprite on it, in pixels.</summary>
    sealed record Page(SKSizeI Size, Dictionary<Sprite, SKRectI> Cells);
}
