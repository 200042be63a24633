/*
 * Records the events of a trigger with two activators: it turns on with the first and off when
 * none is left.
 */
namespace Toolbox.Tests.Languages;

public sealed class ActivationTriggerTests : RuntimeTest
{
    [Fact]
    public void A_shared_wish_holds_from_the_first_to_the_last()
    {
        var calls = new List<string>();
        var trigger = DataAsset.Create<MultiActivationTrigger>();
        trigger.OnActivated.Add(_ => calls.Add("on"));
        trigger.OnDeactivated.Add(_ => calls.Add("off"));
        object a = new(), b = new();
        trigger.AddActivator(a);
        trigger.AddActivator(b);
        // A repeated activator counts once, since a single removal of b is enough to end the
        // activation.
        trigger.AddActivator(b);
        trigger.RemoveActivator(a);
        trigger.RemoveActivator(a);
        Assert.Equal(["on"], calls);
        trigger.RemoveActivator(b);
        Assert.Equal(["on", "off"], calls);
    }
}
