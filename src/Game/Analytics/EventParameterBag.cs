namespace Core.Analytics;

/// <summary>Feature-specific event parameters, in insertion order. One bag can be used for several events.</summary>
public abstract class EventParameterBag<T> where T : EventParameterBag<T>, new()
{
    readonly List<EventParameter> m_entries = [];

    public IReadOnlyList<EventParameter> Entries => m_entries;

    public static T Create() => new();

    public T Add(string key, string? value) => Add(EventParameter.NullableString(key, value));

    public T Add(string key, long value) => Add(new EventParameter(key, value));

    public T Add(string key, double value) => Add(new EventParameter(key, value));

    public T Add(string key, bool value) => Add(new EventParameter(key, value));

    public T AddNullable(string key, long? value) => Add(EventParameter.NullableInt(key, value));

    /// <summary>A mark of the rare case: left out if it is false.</summary>
    public T AddIfTrue(string key, bool value) => value ? Add(key, value) : (T)this;

    /// <summary>The nested object is written even if there is no bag, or nothing in it.</summary>
    public static void Write(AnalyticsEvent evt, string objectName, T? bag)
    {
        evt.EnsureNestedObject(objectName);
        if (bag == null) return;
        foreach (var parameter in bag.m_entries) evt.AddNestedParameter(objectName, parameter);
    }

    T Add(EventParameter parameter)
    {
        m_entries.Add(parameter);
        return (T)this;
    }
}
