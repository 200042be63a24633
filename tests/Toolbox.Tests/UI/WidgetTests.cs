/*
 * Covers two layout components on hand-built scene objects: UISiblingOrder, which reorders marked
 * children, and DesignWidthFitter, which scales a design to a narrow slot. Neither test runs a
 * frame, so the results must be there as soon as they are read.
 */
using System.Numerics;
using Core.UI;
using Engine.UI;

namespace Toolbox.Tests.UI;

public sealed class WidgetTests : RuntimeTest
{
    [Fact]
    public void Ordered_siblings_swap_around_the_others()
    {
        var parent = new SceneObject("Parent");
        SceneObject[] children = [new("a", parent), new("b", parent), new("c", parent), new("d", parent)];
        // Only a and d carry an order, so they share slots 0 and 3 between them; d's default sorts
        // before a's 1, while b and c keep their places.
        children[3].Add<UISiblingOrder>();
        children[0].Add<UISiblingOrder>().Order = 1;

        Assert.Equal("dbca", string.Concat(parent.Children.ToArray().Select(child => child.Name)));
    }

    [Theory]
    [InlineData(864, 1080, 0.8f)]
    [InlineData(1200, 1200, 1)]
    public void A_narrow_slot_scales_the_design_down(float slot, float width, float scale)
    {
        var parent = new SceneObject("Slot").Add<Rect>();
        var rect = new SceneObject("Design", parent.Owner).Add<Rect>();
        (rect.AnchorMin, rect.AnchorMax) = (Vector2.Zero, Vector2.One);
        rect.Owner.Add<DesignWidthFitter>();
        // A slot of 864 gives 1080 wide at scale 0.8, which fills 864 again; at 1200 nothing is
        // scaled.
        parent.Size = new Vector2(slot, 100);

        Assert.Equal((width, scale), (rect.Width, rect.Owner.LocalScale.X));
    }
}
