using System.Numerics;
using Engine.Content;
using Engine.Drawing;
using Engine.Loop;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Fonts;
using Foundation.Tests.Tweening;

namespace Foundation.Tests;

/// <summary>Base of tests about text, which is drawn with the game's own font.</summary>
public abstract class TextTest : TweenTest
{
    protected TextTest()
    {
        App.ContentFolder = ShippedContent.Folder;
        DrawingModule.Connect();
        Canvases.Connect();
    }

    public override void Dispose()
    {
        App.ContentFolder = "";
        base.Dispose();
    }

    protected static Text AddText(string value)
    {
        var text = new SceneObject("text").Add<Text>();
        text.Style = new TextStyle { Font = Assets.Load<Font>("fonts/Baloo2-ExtraBold") };
        (text.Size, text.Rect.Size, text.Value) = (50, new Vector2(1000, 100), value);
        return text;
    }
}
