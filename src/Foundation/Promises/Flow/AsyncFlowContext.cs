using System.Text.Json;

namespace Foundation.Promises;

/// <summary>
/// Ambient values of an async flow, like AsyncLocal: each method sees the values of the flow that started it, keeps its own
/// across its awaits, and passes them on to the methods it starts, but never back to its caller.
/// </summary>
/// <remarks>A context shares the map of the one it came from until it first writes. Only the main thread uses contexts.</remarks>
public struct AsyncFlowContext
{
    /// <summary>The flow that is running now; one for the whole process.</summary>
    public static AsyncFlowContext Current = Create();

    static int s_lastFlowId;
    static int s_lastContextId;

    Dictionary<string, object?>? m_map;

    /// <summary>The map is this context's own if this is its id.</summary>
    int m_lastWriteContextId;

    /// <summary>The same for a root and all contexts that come from it.</summary>
    public int FlowId { get; private init; }

    public int ContextId { get; private init; }

    /// <summary>0 for a root.</summary>
    public int ParentContextId { get; private init; }

    /// <summary>How many contexts lie above it; 0 for a root.</summary>
    public int Depth { get; private init; }

    /// <summary>False only for the default value.</summary>
    public readonly bool IsValid => FlowId != 0;

    /// <summary>The root of a new flow, without values.</summary>
    public static AsyncFlowContext Create() =>
        new() { FlowId = ++s_lastFlowId, ContextId = ++s_lastContextId, m_lastWriteContextId = s_lastContextId };

    /// <summary>The context of a method that the current flow starts.</summary>
    public static AsyncFlowContext CreateChild() => Current with
    {
        ContextId = ++s_lastContextId,
        ParentContextId = Current.ContextId,
        Depth = Current.Depth + 1,
        m_lastWriteContextId = Current.ContextId,
    };

    public readonly bool HasValue(string key) => m_map is not null && m_map.ContainsKey(key);

    public readonly object? GetValue(string key) =>
        m_map is not null && m_map.TryGetValue(key, out var value) ? value : throw NotFound(key);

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

    /// <summary>Writes all values to the log, for debugging.</summary>
    public readonly void LogContents()
    {
        var values = m_map ?? [];
        Log.Message($"AFC {ContextId} (FlowId: {FlowId}, Depth: {Depth}) - LastWriteContextId: {m_lastWriteContextId}. "
            + $"Contents ({values.Count} items):");
        foreach (var (key, value) in values) Log.Message(Describe(key, value));
        if (values.Count == 0) Log.Message("  (empty)");
        Log.Message($"AFC {ContextId} - End of contents log.");
    }

    static string Describe(string key, object? value) => value is null || value.GetType().IsPrimitive
        ? $"  {key}: {value}"
        : $"  ---{key}: {value.GetType().Name} - "
            + JsonSerializer.Serialize(value, new JsonSerializerOptions { WriteIndented = true, IncludeFields = true });

    Dictionary<string, object?> OwnMap()
    {
        if (m_map is null) m_map = [];
        else if (m_lastWriteContextId != ContextId) m_map = new Dictionary<string, object?>(m_map);
        m_lastWriteContextId = ContextId;
        return m_map;
    }

    readonly KeyNotFoundException NotFound(string key) =>
        new($"Key '{key}' not found in AsyncContext.{(m_map is null ? " Map is not created." : "")}");
}
