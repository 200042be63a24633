namespace Foundation.Promises;

/// <summary>
/// Named values that travel with a flow of asynchronous methods: each method sees the values of the flow that started it,
/// keeps its own over its waits, and passes them on to the methods it starts, but never back to its caller.
/// </summary>
/// <remarks>A context shares the map of the one it came from until it first writes. Only the main thread uses contexts.</remarks>
public struct AsyncFlowContext
{
    /// <summary>The flow that is running now; one for the whole process.</summary>
    public static AsyncFlowContext Current;

    Dictionary<string, object?>? m_map;
    bool m_ownsMap;

    /// <summary>Makes the current context that of a method which is just starting, and returns the caller's.</summary>
    internal static AsyncFlowContext EnterChild()
    {
        var callers = Current;
        Current.m_ownsMap = false;
        return callers;
    }

    public readonly bool HasValue(string key) => m_map is not null && m_map.ContainsKey(key);

    public readonly object? GetValue(string key) =>
        m_map is not null && m_map.TryGetValue(key, out var value) ? value : throw NotFound(key);

    public void SetValue(string key, object? value) => OwnMap()[key] = value;

    public void DeleteValue(string key)
    {
        if (!HasValue(key)) throw NotFound(key);
        OwnMap().Remove(key);
    }

    /// <summary>Writes all values to the log, for debugging.</summary>
    public readonly void LogContents() =>
        Promise.Logger.Log(
            "AsyncContext: " + string.Join(", ", (m_map ?? []).Select(static pair => $"{pair.Key} = {pair.Value}")));

    Dictionary<string, object?> OwnMap()
    {
        if (m_map is null) m_map = [];
        else if (!m_ownsMap) m_map = new Dictionary<string, object?>(m_map);
        m_ownsMap = true;
        return m_map;
    }

    readonly KeyNotFoundException NotFound(string key) =>
        new($"Key '{key}' not found in AsyncContext.{(m_map is null ? " Map is not created." : "")}");
}
