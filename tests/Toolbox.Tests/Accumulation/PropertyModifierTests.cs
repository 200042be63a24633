using Foundation.Accumulation;

namespace Toolbox.Tests.Accumulation;

public sealed class PropertyModifierTests
{
    [Fact]
    public void Modifiers_come_on_top_of_what_the_property_held()
    {
        float size = 5;
        var written = new List<float>();
        var controller = new PropertyModifierController<float>(
            () => size, value => written.Add(size = value), accumulate: (a, b) => a * b, startValue: () => 1);
        Assert.Empty(written);

        var zoom = controller.AddModifier(2);
        var punch = controller.AddModifier(0.5f);
        punch.Value = 3;
        controller.RemoveModifier(zoom);
        controller.BaseValue = 10;
        controller.RemoveModifier(punch);
        Assert.Equal([10, 5, 30, 15, 30, 10], written);
    }

    [Fact]
    public void Additions_and_removals_are_worked_out_once_when_the_value_is_read()
    {
        var told = new List<int>();
        var sum = new Accumulator<int>((a, b) => a + b, () => 100);
        sum.OnAccumulatedValueChanged += told.Add;
        var first = sum.AddDependentValue(1);
        sum.AddDependentValue(20);
        sum.RemoveDependentValue(first);
        Assert.Empty(told);

        Assert.Equal((120, 120), (sum.AccumulatedValue, sum.AccumulatedValue));
        Assert.Equal([120], told);
    }
}
