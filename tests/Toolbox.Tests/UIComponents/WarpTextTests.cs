/*
 * Checks that WarpText bends the letters of a text along a curve, and does so again when the text
 * changes. Check compares the corners of the first, middle and last letter.
 */
using Engine.Maths;
using Engine.UI;
using Foundation.UIComponents;

namespace Toolbox.Tests.UIComponents;

public sealed class WarpTextTests : TextTest
{
    [Fact]
    public void A_text_is_bent_whatever_it_says()
    {
        var text = AddText("HHH");
        var warp = text.Owner.Add<WarpText>();
        (warp.VertexCurve, warp.CurveScale, warp.OverrideBounds) = (Curve.Straight((0, 0), (0.5f, 10), (1, 0)), 2, false);
        warp.Apply();
        Check(text);
        // Apply is not called again here; the new text has to be bent without it.
        text.Value = "OOOOO";
        Check(text);
    }

    static void Check(Text text)
    {
        var letters = text.Characters;
        ref readonly var middle = ref letters[letters.Length / 2];
        // The curve's peak of 10 times CurveScale 2 lifts the middle letter by 20. The average of
        // two opposite corners gives its height, and Area the unbent place.
        Assert.Equal(20, (middle.Vertices[0].Y + middle.Vertices[2].Y) / 2 - middle.Area.Center.Y, 2f);
        Assert.True(letters[0].Vertices[3].Y > letters[0].Vertices[0].Y, "the first letter leans back");
        Assert.True(letters[^1].Vertices[3].Y < letters[^1].Vertices[0].Y, "the last letter leans forward");
    }
}
