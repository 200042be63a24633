/*
 * Checks how sprites are cut from a texture as an atlas file describes them. The constructor makes
 * a temporary content folder with a picture of 64 x 32 pixels, Write puts the atlas beside it
 * under the same name, and the tests then load sprites by path. The last test turns to the shipped
 * content instead and looks for sprites that would bleed into each other when drawn small. Dispose
 * removes the folder after each test.
 */
using System.Numerics;
using Engine.Content;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using SkiaSharp;

namespace Engine.Tests.Drawing;

public sealed class SpriteAtlasTests : EngineTest
{
    readonly string m_folder = Directory.CreateTempSubdirectory("atlas").FullName;

    public SpriteAtlasTests()
    {
        App.ContentFolder = m_folder;
        DrawingModule.Connect();
        using var picture = new SKBitmap(64, 32);
        using var data = picture.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(Path.Combine(m_folder, "ui.png"), data.ToArray());
    }

    [Fact]
    public void Sprites_are_found_by_atlas_and_name()
    {
        Write("""
            <SpriteAtlas texture="ui.png" pixelsPerUnit="50"><Sprite name="close" area="10 4 20 8" border="1 2 3 4"
              pivot="0 1" scale="2"/></SpriteAtlas>
            """);
        var sprite = Assets.Load<Sprite>("ui/close");
        // The file counts from the top and Area from the bottom: 32 - 4 - 8 = 20. Scale 2 halves
        // 20 x 8 to a design size of 10 x 4, and 50 pixels per unit make that 0.2 x 0.08 units.
        Assert.Equal(new Area(10, 20, 20, 8), sprite.Area);
        Assert.Equal(new Vector2(10, 4), sprite.DesignSize);
        Assert.Equal(new Vector2(0.2f, 0.08f), sprite.Size);
        Assert.Equal(new Vector4(10f / 64, 20f / 32, 30f / 64, 28f / 32), sprite.TextureCoordinates);
        Assert.Null(Assets.Find<Sprite>("ui/other"));
        // The bare name still gives the whole picture, even with an atlas beside it.
        Assert.Equal(new Vector2(64, 32), Assets.Load<Sprite>("ui").DesignSize);
    }

    [Theory]
    [InlineData("<Sprite name=\"a\" area=\"60 0 20 8\"/>", "lie within")]
    [InlineData("<Sprite name=\"a\" area=\"1 2 3\"/>", "4 numbers")]
    [InlineData("<Sprite name=\"a\" area=\"0 0 1 1\"/><Sprite name=\"a\" area=\"0 0 1 1\"/>", "second sprite")]
    [InlineData("<Sprite", "")]
    public void A_damaged_atlas_names_file_and_line(string sprites, string complaint)
    {
        Write($"<SpriteAtlas texture=\"ui.png\">\n{sprites}</SpriteAtlas>");
        var error = Assert.Throws<InvalidDataException>(() => Assets.Find<Sprite>("ui/a"));
        Assert.Contains("content/ui.xml(2): ", error.Message);
        Assert.Contains(complaint, error.Message);
    }

    [Fact]
    public void A_small_sprite_shows_nothing_of_its_neighbours()
    {
        App.ContentFolder = ShippedContent.Folder;
        // Pictures without an atlas give null here, which OfType drops below.
        var atlases = ContentFiles.List("", ".png").Select(file => Assets.Find<SpriteAtlas>(Path.ChangeExtension(file, null)));
        var mixed =
            from page in atlases.OfType<SpriteAtlas>().SelectMany(atlas => atlas.Sprites).GroupBy(sprite => sprite.Texture)
            from sprite in page
            let read = InTexels(sprite.Area, reach: 0.5f)    // filtering blends the texels on both sides of a point
            from other in page
            where other != sprite && read.Overlaps(InTexels(other.Area, reach: 0))
            select $"{sprite.Name} shows {other.Name}";
        Assert.Empty(mixed);
    }

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(m_folder, recursive: true);
    }

    /// <summary>The texels of the coarsest mip level that an area touches.</summary>
    static Area InTexels(Area area, float reach)
    {
        // A texel of mip level n covers 2^n pixels each way, so at level 2 it would be 4 pixels
        // wide.
        const float Texel = 1 << PictureFile.CoarsestLevel;
        // With 4-pixel texels, an area from 8 to 16 spans texels 2 to 4. A reach of 0.5 makes that
        // 1.5 to 4.5, and rounding outwards 1 to 5, so a sprite beginning at pixel 16 would count
        // as mixed in.
        var (min, max) = (area.Min / Texel - new Vector2(reach), area.Max / Texel + new Vector2(reach));
        return Area.Between(new(MathF.Floor(min.X), MathF.Floor(min.Y)), new(MathF.Ceiling(max.X), MathF.Ceiling(max.Y)));
    }

    void Write(string atlas) => File.WriteAllText(Path.Combine(m_folder, "ui.xml"), atlas);
}
