using Engine.Loop;

namespace Core.Gameplay;

/// <summary>Tells everybody who follows the levels, in a fixed order. One that throws is logged and stops no other.</summary>
public static class LevelListeners
{
    static readonly List<ILevelListener> s_listeners = [];

    static LevelListeners() => FreshStart.Add(s_listeners.Clear);

    public static void Add(ILevelListener listener)
    {
        int index = s_listeners.FindIndex(other => Compare(listener, other) < 0);
        if (!s_listeners.Contains(listener)) s_listeners.Insert(index < 0 ? s_listeners.Count : index, listener);
    }

    public static void Tell(Action<ILevelListener> what)
    {
        foreach (var listener in s_listeners)
        {
            try { what(listener); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }

    public static bool Any(Predicate<ILevelListener> question) => s_listeners.Exists(question);

    static int Compare(ILevelListener a, ILevelListener b)
    {
        int order = a.ListeningOrder.CompareTo(b.ListeningOrder);
        return order != 0 ? order : string.CompareOrdinal(a.GetType().Name, b.GetType().Name);
    }
}
