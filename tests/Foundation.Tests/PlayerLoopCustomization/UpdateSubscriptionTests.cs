using Foundation.PlayerLoopCustomization;
using Foundation.Tests.Promises;

namespace Foundation.Tests.PlayerLoopCustomization;

public sealed class UpdateSubscriptionTests : PromiseTest
{
    [Fact]
    public void Subscribers_are_called_in_their_order_and_one_that_throws_stops_nobody()
    {
        using var manager = new CorvelUpdateSubscriptionManager();
        var last = new Subscriber(() => Notes.Add("last"));
        IBeforeUpdateSubscriber first = new Subscriber(() =>
        {
            if (Notes.Count == 0) manager.Subscribe((IBeforeUpdateSubscriber)new Subscriber(() => Notes.Add("added")));
            Notes.Add("first");
        });
        manager.Subscribe((IFrameEndSubscriber)last);
        manager.Subscribe(first);
        manager.Subscribe((IBeforeUpdateSubscriber)new Subscriber(() => throw new FormatException()));
        manager.Subscribe(first);
        Assert.StartsWith("Trying to add subscriber multiple times: ", TakeProblem());

        RunFrames(1);
        Assert.StartsWith("Exception in BeforeUpdateLoop subscriber.", TakeProblem());
        RunFrames(1);
        Assert.StartsWith("Exception in BeforeUpdateLoop subscriber.", TakeProblem());
        Assert.Equal(["first", "last", "first", "added", "last"], Notes);
    }

    sealed class Subscriber(Action call) : IBeforeUpdateSubscriber, IFrameEndSubscriber
    {
        public void OnBeforeUpdate() => call();

        public void OnFrameEnd() => call();
    }
}
