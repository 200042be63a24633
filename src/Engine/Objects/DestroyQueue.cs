using Engine.Loop;

namespace Engine.Objects;

/// <summary>The objects to be destroyed at the end of the frame, or after a delay.</summary>
static class DestroyQueue
{
    static readonly List<EngineObject> s_pending = [];
    static readonly List<(EngineObject Target, double Time)> s_later = [];

    public static void Enqueue(EngineObject target)
    {
        target.MarkDestroyed();
        s_pending.Add(target);
    }

    public static void EnqueueDelayed(EngineObject target, float delaySeconds) => s_later.Add((target, Time.Now + delaySeconds));

    /// <summary>Last callbacks may destroy more objects; those are torn down in the same pass.</summary>
    public static void Flush()
    {
        for (int i = s_later.Count - 1; i >= 0; i--)
        {
            if (s_later[i].Time > Time.Now) continue;
            s_later[i].Target.Destroy();
            s_later.RemoveAt(i);
        }

        for (int i = 0; i < s_pending.Count; i++) s_pending[i].DestroyNow();
        s_pending.Clear();
    }

    /// <summary>Destroys all that is due, and drops the delayed destructions that aren't.</summary>
    public static void Close()
    {
        s_later.Clear();
        Flush();
    }
}
