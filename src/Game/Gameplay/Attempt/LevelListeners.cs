namespace Core.Gameplay;

/// <summary>
/// Tells everybody who follows the levels, in the order in which they joined. One that throws is logged and stops no other.
/// </summary>
public static class LevelListeners
{
    static readonly List<ILevelListener> s_listeners = [];

    public static void Add(ILevelListener listener)
    {
        if (!s_listeners.Contains(listener)) s_listeners.Add(listener);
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
}
