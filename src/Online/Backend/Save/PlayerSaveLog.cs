namespace DorvoBrumo.Backend.Save;

/// <summary>Logs what the cloud save does. A value that is read is logged once, for as long as it stays the same.</summary>
sealed class PlayerSaveLog
{
    const int MaxLoggedLength = 80;

    readonly HashSet<string> m_unreadableKeysLogged = [];
    readonly Dictionary<string, string> m_lastLoggedLoads = [];

    /// <summary>Some keys are read every frame; this detects an unchanged value without formatting it.</summary>
    readonly Dictionary<string, object?> m_lastLoggedValues = [];

    public static string Trunc(object? value)
    {
        string text = value?.ToString() ?? "null";
        return text.Length <= MaxLoggedLength ? text : $"{text[..MaxLoggedLength]}…({text.Length} chars)";
    }

    public static string Iso(DateTime? time) => time is { Ticks: > 0 } known ? known.ToString("O") : "none";

    /// <summary>One step that fails is logged and doesn't stop the others.</summary>
    public static void Guard(string failure, Action step) => Log.Guard($"[PlayerSaveService] {failure}", step);

    /// <inheritdoc cref="BackendService.Fire"/>
    public static void Fire(Task task) => BackendService.Instance.Fire(task, "Player-save");

    public void LogLoad<T>(string key, bool isFound, T value)
    {
        if (!isFound || !ImmutableScalar<T>.Is) m_lastLoggedValues.Remove(key);
        else if (m_lastLoggedValues.GetValueOrDefault(key) is T last && EqualityComparer<T>.Default.Equals(last, value)) return;
        else m_lastLoggedValues[key] = value;

        string text = isFound ? Trunc(value) : "<not in bag>";
        if (m_lastLoggedLoads.GetValueOrDefault(key) == text) return;
        m_lastLoggedLoads[key] = text;
        Log.Message($"[PlayerSaveService] Load [{key}] = {text}");
    }

    public void OnConversionFailed(string key, Type wanted, object stored)
    {
        // Some keys are read in every frame.
        if (!m_unreadableKeysLogged.Add(key)) return;
        Log.Exception(new InvalidDataException(
            $"[PlayerSaveService] Failed to convert value for key {key} to {wanted.Name}. Actual type: {stored.GetType()}."));
    }

    /// <summary>Everything counts as new again.</summary>
    public void Forget()
    {
        m_lastLoggedLoads.Clear();
        m_lastLoggedValues.Clear();
    }
}
