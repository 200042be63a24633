using Engine.Loop;

namespace Foundation;

/// <summary>The registry of all variables, by name and by key.</summary>
public abstract partial class Variable
{
    static readonly Dictionary<string, Variable> s_byName = new(StringComparer.Ordinal);
    static IReadOnlyList<Variable> s_all = [];

    static Variable() => FreshStart.Add(Reset);

    public static bool IsInitialized { get; private set; }

    public static IReadOnlyList<Variable> AllVariables
    {
        get
        {
            CheckInitialized();
            return s_all;
        }
    }

    /// <summary>Carries the <see cref="ChangeEvent{T}"/>s, each on the channel of its variable's <see cref="Key"/>.</summary>
    protected static EventManager Events { get; } = new();

    /// <summary>Call once per run, before any variable is used.</summary>
    public static void Initialize(IReadOnlyList<Variable> variables)
    {
        s_all = variables;
        IsInitialized = true;
        for (int i = 0; i < variables.Count; i++)
        {
            variables[i].Key = i + 1;
            s_byName[variables[i].Name] = variables[i];
            variables[i].Reload();
        }
    }

    /// <summary>For when the saved values have been replaced by others.</summary>
    public static void ReloadVariableValues()
    {
        Log.Message("Reloading variable values...");
        foreach (var variable in AllVariables) variable.Reload();
    }

    /// <exception cref="KeyNotFoundException">There is no variable of the name.</exception>
    /// <exception cref="InvalidCastException">It is of another type.</exception>
    public static T Get<T>(string name) where T : Variable
    {
        CheckInitialized();
        return (T)s_byName[name];
    }

    /// <inheritdoc cref="Get{T}(string)"/>
    public static T Get<T>(int key) where T : Variable =>
        (uint)(key - 1) < (uint)AllVariables.Count
            ? (T)s_all[key - 1]
            : throw new KeyNotFoundException($"There is no variable {key}.");

    public static T? GetValue<T>(string name, T? defaultValue = default)
    {
        if (TryGetValue(name, out T? value)) return value;
        Log.Warning($"Variable {name} does not exist or is not of type {typeof(T).Name}. Returning default.");
        return defaultValue;
    }

    public static bool TryGetValue<T>(string name, out T? value)
    {
        CheckInitialized();
        var variable = s_byName.GetValueOrDefault(name) as Variable<T>;
        bool isFound = variable != null;
        value = isFound ? variable!.Value : default;
        return isFound;
    }

    /// <summary>
    /// Called for writes to the variable itself. <see cref="VariableExtensions.AddValueChangedListener{T}"/> reports every
    /// change of what a read gives.
    /// </summary>
    public static void AddValueChangedListener<T>(
        Variable<T> variable, IEventHandler<ChangeEvent<T>> handler, Priority priority = Priority.Normal)
    {
        CheckInitialized();
        Events.AddListener(handler, priority, variable.Key);
    }

    public static void RemoveValueChangedListener<T>(Variable<T> variable, IEventHandler<ChangeEvent<T>> handler)
    {
        if (variable != null) Events.RemoveListener(handler, variable.Key);
    }

    static void CheckInitialized()
    {
        if (!IsInitialized)
            throw new InvalidOperationException("Variable service is not initialized. Wait for VariableService to initialize.");
    }

    static void Reset()
    {
        foreach (var variable in s_all) variable.Key = 0;
        s_all = [];
        s_byName.Clear();
        Events.Clear();
        IsInitialized = false;
    }

    void Reload()
    {
        try
        {
            RuntimeInitialize();
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("Failed to initialize variable " + Name, exception), this);
        }
    }
}
