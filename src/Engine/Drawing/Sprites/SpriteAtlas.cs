using System.Globalization;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;
using Engine.Content;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>
/// Many sprites on few textures, as listed in content/PATH.xml. Its rectangles are measured from the upper left corner.
/// </summary>
public sealed class SpriteAtlas
{
    /// <summary>Atlases supplied from outside, by the paths that their sprites use.</summary>
    static readonly Dictionary<string, SpriteAtlas> s_supplied = [];

    readonly Dictionary<string, Sprite> m_sprites = [];
    readonly string m_file;

    SpriteAtlas(string path)
    {
        m_file = path + ".xml";
        var root = Read();
        Texture = TextureOf(root);
        float pixelsPerUnit = Number(root, "pixelsPerUnit", 100);
        foreach (var element in root.Elements())
        {
            if (element.Name != "Sprite") throw Fault(element, $"<{element.Name}> is not a Sprite");
            string name = Text(element, "name");
            if (!m_sprites.TryAdd(name, ReadSprite(element, $"{path}/{name}", pixelsPerUnit)))
                throw Fault(element, $"a second sprite is named \"{name}\"");
        }
    }

    /// <summary>
    /// Raised when a sprite's atlas isn't at the sprite's path. A listener that has the atlas passes it to the callback, at once
    /// or later; it is then used for the next request of such a sprite.
    /// </summary>
    public static event Action<string, Action<SpriteAtlas>>? Requested;

    public Texture Texture { get; }

    public IReadOnlyCollection<Sprite> Sprites => m_sprites.Values;

    public Sprite? GetSprite(string name)
    {
        if (!m_sprites.TryGetValue(name, out var sprite)) return null;
        if (Texture.ReadsAhead) sprite.Texture.ReadAhead();
        return sprite;
    }

    /// <summary>The paths of all sprites in atlases. It reads every atlas: ask only to help with a wrong path.</summary>
    internal static IEnumerable<string> ListSprites() =>
        from picture in ContentFiles.List("", ".png")
        let atlas = Assets.Find<SpriteAtlas>(Path.ChangeExtension(picture, null))
        where atlas != null
        from sprite in atlas.Sprites
        select sprite.Name;

    internal static SpriteAtlas? Load(string path) => ContentFiles.Exists(path + ".xml") ? new SpriteAtlas(path) : null;

    /// <summary>"art/ui/close" is the sprite "close" of the atlas "art/ui"; a picture in no atlas is a sprite itself.</summary>
    internal static Sprite? LoadSprite(string path)
    {
        int slash = path.LastIndexOf('/');
        string tag = slash > 0 ? path[..slash] : "", name = path[(slash + 1)..];
        if (slash > 0 && Assets.Find<SpriteAtlas>(tag) is { } atlas) return atlas.GetSprite(name);
        var texture = Assets.Find<Texture>(path);
        if (texture != null) return new Sprite(texture);
        return slash > 0 ? FindSupplied(tag)?.GetSprite(name) : null;
    }

    internal static void Reset()
    {
        s_supplied.Clear();
        Requested = null;
    }

    static SpriteAtlas? FindSupplied(string tag)
    {
        if (!s_supplied.ContainsKey(tag)) Listeners.Notify(Requested, tag, atlas => s_supplied[tag] = atlas);
        return s_supplied.GetValueOrDefault(tag);
    }

    /// <summary>Not decoded yet: a single sprite may never need the atlas's other textures.</summary>
    Texture TextureOf(XElement element)
    {
        string file = Text(element, "texture");
        var picture = Texture.WithoutReadingAhead(() => Assets.Find<Texture>(Path.ChangeExtension(file, null)));
        return picture != null ? picture : throw Fault(element, $"there is no picture content/{file}");
    }

    Sprite ReadSprite(XElement element, string name, float pixelsPerUnit)
    {
        var texture = element.Attribute("texture") != null ? TextureOf(element) : Texture;
        var area = Numbers(element, "area", 4) ?? throw Fault(element, "the sprite has no area");
        bool isWrong = area[0] < 0 || area[1] < 0 || area[2] <= 0 || area[3] <= 0;
        if (isWrong || area[0] + area[2] > texture.Width || area[1] + area[3] > texture.Height)
            throw Fault(element, $"the area doesn't lie within the picture of {texture.Width} x {texture.Height} pixels");

        var border = Numbers(element, "border", 4) ?? new float[4];
        var outset = Numbers(element, "outset", 4) ?? new float[4];
        var pivot = Numbers(element, "pivot", 2) ?? [0.5f, 0.5f];
        return new Sprite(
            name,
            texture,
            new Area(area[0], texture.Height - area[1] - area[3], area[2], area[3]),
            new Vector4(border[0], border[1], border[2], border[3]),
            new Vector4(outset[0], outset[1], outset[2], outset[3]),
            new Vector2(pivot[0], pivot[1]),
            Number(element, "pixelsPerUnit", pixelsPerUnit),
            Number(element, "scale", 1));
    }

    XElement Read()
    {
        try
        {
            using var stream = ContentFiles.Open(m_file);
            var root = XDocument.Load(stream, LoadOptions.SetLineInfo).Root!;
            return root.Name == "SpriteAtlas" ? root : throw Fault(root, $"<{root.Name}> is not a SpriteAtlas");
        }
        catch (XmlException e)
        {
            throw new InvalidDataException($"content/{m_file}({e.LineNumber}): {e.Message}", e);
        }
    }

    string Text(XElement element, string name) =>
        element.Attribute(name)?.Value ?? throw Fault(element, $"{element.Name} has no {name}");

    float Number(XElement element, string name, float otherwise) => Numbers(element, name, 1)?[0] ?? otherwise;

    float[]? Numbers(XElement element, string name, int count)
    {
        if (element.Attribute(name) is not { } attribute) return null;
        string[] words = attribute.Value.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        float[] numbers = new float[count];
        bool valid = words.Length == count;
        for (int i = 0; i < count && valid; i++) valid = float.TryParse(words[i], CultureInfo.InvariantCulture, out numbers[i]);
        return valid
            ? numbers
            : throw Fault(element, $"{name}=\"{attribute.Value}\" should be {count} number{(count > 1 ? "s" : "")}");
    }

    InvalidDataException Fault(XElement element, string what) =>
        new($"content/{m_file}({((IXmlLineInfo)element).LineNumber}): {what}.");
}
