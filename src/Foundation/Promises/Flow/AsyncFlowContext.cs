using System.Text;

namespace Foundation.Promises;

/// <summary>
/// Named values that travel with a flow of asynchronous methods: each method sees the values of the flow that started it,
/// keeps its own over its waits, and passes them on to the methods it starts, but never back to its caller.
/// </summary>
/// <remarks>A context shares its parent's map until it first writes. Only the main thread uses contexts.</remarks>
public struct AsyncFlowContext
{
    static int s_nextFlowId = 1;
    static int s_nextContextId = 1;

    /// <summary>The flow that is running now; one for the whole process.</summary>
    public static AsyncFlowContext Current = Create();

    Dictionary<string, object?>? m_map;

    /// <summary>The context that made the map; it alone may write to it.</summary>
    int m_mapOwnerId;

    public int FlowId { get; private init; }

    public int ContextId { get; private init; }

    public int ParentContextId { get; private init; }

    /// <summary>How many methods lie between the start of the flow and this one.</summary>
    public int Depth { get; private init; }

    public readonly bool IsValid => FlowId != 0;

    /// <summary>The start of a new flow, without values.</summary>
    public static AsyncFlowContext Create()
    {
        var id = s_nextContextId++;
        return new AsyncFlowContext { FlowId = s_nextFlowId++, ContextId = id, m_mapOwnerId = id };
    }

    public static AsyncFlowContext CreateChild() => new()
    {
        FlowId = Current.FlowId,
        ContextId = s_nextContextId++,
        ParentContextId = Current.ContextId,
        Depth = Current.Depth + 1,
        m_map = Current.m_map,
        m_mapOwnerId = Current.m_mapOwnerId,
    };

    public readonly bool HasValue(string key) => m_map is not null && m_map.ContainsKey(key);

    public readonly object? GetValue(string key)
    {
        if (m_map is null) throw new KeyNotFoundException($"Key '{key}' not found in AsyncContext. Map is not created.");
        return m_map.TryGetValue(key, out var value) ? value : throw NotFound(key);
    }

    /// <summary>Also makes this context the current one.</summary>
    public void SetValue(string key, object? value)
    {
        OwnMap()[key] = value;
        Current = this;
    }

    public void DeleteValue(string key)
    {
        if (!HasValue(key)) throw NotFound(key);
        OwnMap().Remove(key);
    }

    /// <summary>Writes the context and its values to the log.</summary>
    public readonly void LogContents()
    {
        var text = new StringBuilder($"AFC {ContextId} (FlowId: {FlowId}, Depth: {Depth}). Contents ({m_map?.Count ?? 0} items):");
        foreach (var (key, value) in m_map ?? []) text.Append($"\n  {key}: {value}");
        PromiseLog.Message(text.ToString());
    }

    Dictionary<string, object?> OwnMap()
    {
        if (m_map is null) m_map = [];
        else if (m_mapOwnerId != ContextId) m_map = new Dictionary<string, object?>(m_map);
        m_mapOwnerId = ContextId;
        return m_map;
    }

    static KeyNotFoundException NotFound(string key) => new($"Key '{key}' not found in AsyncContext.");
}
