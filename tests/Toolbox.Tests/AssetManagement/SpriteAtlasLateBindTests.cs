using Engine.Content;
using Engine.Drawing;
using Engine.Loop;
using SkiaSharp;

namespace Toolbox.Tests.AssetManagement;

public sealed class SpriteAtlasLateBindTests : RuntimeTest
{
    public SpriteAtlasLateBindTests()
    {
        App.ContentFolder = Folder;
        DrawingModule.Connect();
        using var picture = new SKBitmap(8, 8);
        using var data = picture.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(PathOf("pirates.png"), data.ToArray());
        File.WriteAllText(
            PathOf("pirates.xml"), """<SpriteAtlas texture="pirates.png"><Sprite name="flag" area="0 0 8 8"/></SpriteAtlas>""");
        File.WriteAllText(PathOf("Late.xml"), """
            <SpriteAtlasLateBindService ignoreTags="art/old">
              <bindings><SpriteAtlasBinding atlasRef="pirates" tags="art/event"/></bindings>
            </SpriteAtlasLateBindService>
            """);
    }

    [Fact]
    public void Sprites_find_their_atlas_under_another_name_as_soon_as_it_is_there()
    {
        var service = Assets.Load<SpriteAtlasLateBindService>("Late");
        service.OnCreate();
        service.OnLateCreate();
        Assert.Null(Assets.Find<Sprite>("art/event/flag"));
        RunFrames(2);
        Assert.Equal(8, Assets.Load<Sprite>("art/event/flag").Area.Width);

        Assert.Null(Assets.Find<Sprite>("art/old/flag"));
        Assert.Null(Assets.Find<Sprite>("art/new/flag"));
        Assert.Null(Assets.Find<Sprite>("art/new/sail"));
        Assert.Equal(
            "SpriteAtlasLateBindService: no binding for tag art/new; left to its own bundle.", Assert.Single(TakeProblems()));
    }
}
