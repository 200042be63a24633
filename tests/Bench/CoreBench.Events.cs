using Foundation;

namespace Bench;

static partial class CoreBench
{
    static int s_heard;

    /// <summary>One event with ten listeners, compared with a C# event.</summary>
    static void Events()
    {
        var manager = new EventManager();
        Action<Tick>? plain = null;
        for (int i = 0; i < 10; i++)
        {
            manager.AddListener(new EventListener<Tick>(static (ref Tick tick) => s_heard += tick.Value));
            plain += static tick => s_heard += tick.Value;
        }

        Compare("event with ten listeners", Send, Raise, "a C# event");

        void Send()
        {
            for (int i = 0; i < Calls; i++) manager.SendEvent(new Tick { Value = i });
        }

        void Raise()
        {
            for (int i = 0; i < Calls; i++) plain!(new Tick { Value = i });
        }
    }

    struct Tick : IEvent
    {
        public int Value;

        public bool IsConsumed { get; set; }
    }
}
