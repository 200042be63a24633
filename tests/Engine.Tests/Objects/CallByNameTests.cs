using Engine.Objects;

namespace Engine.Tests.Objects;

public sealed class CallByNameTests : EngineTest
{
    [Fact]
    public void An_event_runs_authored_calls_with_their_argument_or_its_own_value_then_listeners()
    {
        var door = new SceneObject("door").Add<Door>();
        var e = new AuthoredEvent<int>();
        e.Calls.Add(new AuthoredCall { Target = door, Method = "Open", Argument = 3 });
        e.Calls.Add(new AuthoredCall { Target = door, Method = "Open" });
        e.Calls.Add(new AuthoredCall { Target = door, Method = "Close" });
        e.Add(value => door.Calls += " heard " + value);
        e.Invoke(7);
        Assert.Equal(" open 3 open 7 close heard 7", door.Calls);
        Assert.Equal(3, e.AuthoredCount);
    }

    [Fact]
    public void Only_marked_methods_can_be_called_and_a_failure_stops_nobody()
    {
        var door = new SceneObject("door").Add<Door>();
        var e = new AuthoredEvent();
        e.Calls.Add(new AuthoredCall { Target = door, Method = "Secret" });
        e.Calls.Add(new AuthoredCall { Target = door, Method = "Break" });
        e.Calls.Add(new AuthoredCall { Target = door.Owner, Method = "SetActive", Argument = false });
        e.Invoke();
        Assert.Equal("", door.Calls);
        Assert.False(door.Owner.IsActive);
        Assert.Equal(["Door has no callable method Secret().", "Exception in Door.Break() <- rusty"], TakeProblems());
    }

    [Fact]
    public void A_message_reaches_the_living_components_below_and_needs_no_receiver()
    {
        var house = new SceneObject("house").Add<Door>();
        var room = new SceneObject("room", house.Owner).Add<Door>();
        var cellar = new SceneObject("cellar", house.Owner);
        cellar.SetActive(false);
        var asleep = cellar.Add<Door>();

        house.Owner.SendBelow("Open", 1);
        room.Owner.Send("Open", 2);
        house.Owner.Send("Nothing");

        Assert.Equal((" open 1", " open 1 open 2", ""), (house.Calls, room.Calls, asleep.Calls));
    }

    class Door : Component
    {
        public string Calls = "";

        [Callable] void Open(int times) => Calls += " open " + times;

        [Callable] public void Close() => Calls += " close";

        [Callable] public void Break() => throw new InvalidOperationException("rusty");

        public void Secret() => Calls += " secret";
    }
}
