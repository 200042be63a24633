using Foundation.Accumulation;

namespace Foundation.Tests.Accumulation;

public sealed class PropertyModifierTests
{
    [Fact]
    public void Modifiers_come_on_top_of_what_the_property_held()
    {
        float size = 5;
        var written = new List<float>();
        var controller = new PropertyModifierController<float>(
            () => size, value => written.Add(size = value), accumulate: (a, b) => a * b, startValue: 1);
        Assert.Empty(written);

        var zoom = controller.AddModifier(2);
        var punch = controller.AddModifier(0.5f);
        punch.Value = 3;
        controller.RemoveModifier(zoom);
        controller.BaseValue = 10;
        controller.RemoveModifier(punch);
        controller.RemoveModifier(punch);
        Assert.Equal([10, 5, 30, 15, 30, 10], written);
    }
}
