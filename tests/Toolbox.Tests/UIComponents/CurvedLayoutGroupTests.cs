/*
 * Checks that CurvedLayoutGroup places its elements on arcs, moving to a wider arc when one is
 * full. Angles and radii are worked back from the local positions of the elements that Prepare
 * leaves active.
 */
using Foundation.Tests.Tweening;
using Foundation.UIComponents;

namespace Toolbox.Tests.UIComponents;

public sealed class CurvedLayoutGroupTests : TweenTest
{
    [Theory]
    [InlineData(1, new float[] { 0 }, 100)]
    [InlineData(3, new float[] { -45, 0, 45 }, 100)]
    [InlineData(4, new float[] { -45, 0, 45, 0 }, 150)]
    [InlineData(6, new float[] { -45, 0, 45, -45, 0, 45 }, 150)]
    public void Elements_fill_one_arc_after_the_other(int count, float[] angles, float lastRadius)
    {
        var group = new SceneObject("group").Add<CurvedLayoutGroup>();
        (group.InitialRadius, group.RadiusIncrementByGroup, group.Angle, group.AngleOffset) = (100, 50, 90, 90);
        // The first arc takes 3 elements at radius 100. With a count of 4 the last one stands
        // alone on the second arc, in the middle at radius 100 + 50 = 150.
        group.ElementsPerGroup = [3, 5];
        for (int i = 0; i < 8; i++) group.LayoutElements.Add(new SceneObject($"{i}", group.Owner));
        // The expected numbers hold only if ResetConfig undoes these other values.
        group.OverrideConfig(500, 0, 10, 0, [9]);
        group.ResetConfig();
        group.Prepare(count);

        var shown = group.LayoutElements.FindAll(static o => o.IsActive);
        Assert.Equal(angles.Select(static a => a + 90),
            shown.Select(static o => MathF.Round(MathF.Atan2(o.LocalPosition.Y, o.LocalPosition.X) * 180 / MathF.PI)));
        Assert.Equal(lastRadius, shown[^1].LocalPosition.Length(), 0.01f);
    }
}
