/*
 * Gives typed access to one key of the current flow context. Only the key is held, and the context
 * is looked up on each call, so one instance serves whichever flow is running.
 */
namespace Foundation.Promises;

/// <summary>One value of the current flow; see <see cref="AsyncFlowContext"/>.</summary>
public readonly struct AsyncFlowValue<T>
{
    public AsyncFlowValue(string key)
    {
        if (string.IsNullOrWhiteSpace(key)) throw new ArgumentException("Key cannot be null or empty.", nameof(key));
        Key = key;
    }

    public string Key { get; }

    public bool HasValue => AsyncFlowContext.Current.HasValue(Key);

    public T Value
    {
        // The pattern doesn't match null, so a stored null throws as well.
        get => AsyncFlowContext.Current.GetValue(Key) is T value
            ? value
            : throw new InvalidCastException($"Value for key '{Key}' is not of type '{typeof(T).FullName}'.");
        set => AsyncFlowContext.Current.SetValue(Key, value);
    }

    public void DeleteValue()
    {
        if (HasValue) AsyncFlowContext.Current.DeleteValue(Key);
    }
}
