namespace Foundation.UIStates;

/// <summary>
/// Parameters that the opener of a state passes to its screens. They are cleared by the next change of the stack.
/// </summary>
public sealed partial class UIStateManager
{
    readonly Dictionary<string, object> m_parameters = [];

    public static void SetParameter(string key, object value) => Instance.m_parameters[key] = value;

    public static T GetParameter<T>(string key) =>
        TryGetParameter(key, out T? value) ? value! : throw new KeyNotFoundException($"Parameter {key} does not exist");

    public static bool TryGetParameter<T>(string key, out T? value)
    {
        value = default;
        if (!Instance.m_parameters.TryGetValue(key, out object? stored)) return false;
        value = stored is T typed
            ? typed
            : throw new InvalidCastException(
                $"Parameter {key} is not of type {typeof(T).Name}. Value is {stored.GetType().Name}");
        return true;
    }

    public void ClearParameters() => m_parameters.Clear();
}
