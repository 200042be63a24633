using Engine.Logging;

namespace Engine.Loop;

/// <summary>
/// The callbacks of one step of the frame. Changes made during a run take effect in the next one. A class may add itself on any
/// thread that happens to use it first.
/// </summary>
sealed class StepCallbacks(FrameStep step)
{
    readonly Lock m_lock = new();
    Entry[] m_entries = [];

    public void Add(int order, Action callback, Type? system = null)
    {
        lock (m_lock)
        {
            int at = m_entries.Length;
            while (at > 0 && m_entries[at - 1].Order > order) at--;
            Insert(at, new Entry(order, callback, system));
        }
    }

    public bool AddNextTo(string target, bool before, Action callback, Type? system)
    {
        lock (m_lock)
        {
            if (target == step.ToString())
            {
                Insert(before ? 0 : m_entries.Length, new Entry(before ? int.MinValue : int.MaxValue, callback, system));
                return true;
            }

            int at = Array.FindIndex(
                m_entries, entry => target == entry.System?.FullName || target == $"{step}+{entry.System?.Name}");
            // With the order of its neighbour, nothing that is added by order later comes between the two.
            if (at >= 0) Insert(before ? at : at + 1, new Entry(m_entries[at].Order, callback, system));
            return at >= 0;
        }
    }

    public bool Remove(Action callback)
    {
        lock (m_lock)
        {
            int at = Array.FindIndex(m_entries, entry => entry.Callback == callback);
            if (at >= 0) m_entries = [.. m_entries[..at], .. m_entries[(at + 1)..]];
            return at >= 0;
        }
    }

    public void RemoveSystem(Type system)
    {
        lock (m_lock) m_entries = Array.FindAll(m_entries, entry => entry.System != system);
    }

    public void Run()
    {
        foreach (var entry in m_entries)
        {
            try { entry.Callback(); }
            catch (Exception e)
            {
                EngineLog.Exception(new CallbackException($"Exception in {entry.System?.Name}.{entry.Callback.Method.Name}()", e));
            }
        }
    }

    void Insert(int at, Entry added)
    {
        if (Array.Exists(m_entries, entry => entry.Callback == added.Callback)) return;
        m_entries = [.. m_entries[..at], added, .. m_entries[at..]];
    }

    sealed class Entry(int order, Action callback, Type? system)
    {
        public int Order => order;

        public Action Callback => callback;

        public Type? System => system ?? callback.Method.DeclaringType;
    }
}
