namespace Foundation.Tests.Services;

public sealed class EventManagerTests : StorageTest
{
    readonly EventManager m_events = new(1);
    readonly List<string> m_calls = [];

    [Fact]
    public void Lower_values_hear_first_and_the_newest_first_among_equals()
    {
        Listen("A", Priority.Normal);
        Listen("B", Priority.Critical);
        Listen("C", Priority.Normal);
        Assert.Equal(3, m_events.SendEvent(new Hit()));
        Assert.Equal(["B", "C", "A"], m_calls);
        Assert.Equal(0, m_events.SendEvent(new Hit(), channel: 5));
    }

    [Fact]
    public void A_consumed_event_stops_and_a_failing_handler_does_not()
    {
        Listen("last", Priority.Last);
        Listen("consumer", Priority.Normal, (ref Hit hit) => hit.IsConsumed = true);
        Listen("broken", Priority.High, (ref Hit _) => throw new InvalidOperationException("oh"));
        var hit = new Hit();
        Assert.Equal(3, m_events.SendEvent(ref hit));
        Assert.True(hit.IsConsumed);
        Assert.Equal(["broken", "consumer"], m_calls);
        Assert.EndsWith(", 0 <- oh", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void Handlers_may_send_add_and_remove_while_an_event_is_delivered()
    {
        var second = Listen("second", Priority.Low);
        Listen("first", Priority.High, (ref Hit hit) =>
        {
            if (hit.Depth == 3) return;
            m_events.SendEvent(new Hit { Depth = hit.Depth + 1 });
            m_events.RemoveListener(second);
            Listen("new " + hit.Depth, Priority.Critical);
        });
        m_events.SendEvent(new Hit());

        // Each send reaches the listeners that it began with, whatever nested sends changed.
        Assert.Equal(["first", "first", "first", "first", "second", "second", "second", "second"], m_calls);
        m_calls.Clear();
        m_events.SendEvent(new Hit { Depth = 3 });
        Assert.Equal(["new 0", "new 1", "new 2", "first"], m_calls);
    }

    [Fact]
    public void Registering_twice_is_reported_and_counts_once()
    {
        var handler = Listen("A", Priority.Normal);
        m_events.AddListener(handler, Priority.High);
        Assert.Equal(1, m_events.Count);
        Assert.StartsWith("Handler already registered", Assert.Single(TakeProblems()));
    }

    IEventHandler<Hit> Listen(string name, Priority priority, OnHit? then = null)
    {
        var listener = new Listener((ref Hit hit) =>
        {
            m_calls.Add(name);
            then?.Invoke(ref hit);
        });
        m_events.AddListener(listener, priority);
        return listener;
    }

    delegate void OnHit(ref Hit hit);

    sealed class Listener(OnHit then) : IEventHandler<Hit>
    {
        public void OnEventReceived(ref Hit hit) => then(ref hit);
    }

    struct Hit : IEvent
    {
        public int Depth;

        public bool IsConsumed { get; set; }
    }
}
