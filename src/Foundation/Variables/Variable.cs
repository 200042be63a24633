using Engine.Objects;

namespace Foundation;

/// <summary>
/// A value with a name, authored as an asset: the coins, the level, a switch in the settings. Everybody who holds the asset
/// or knows its name reads and writes the same value. Through <see cref="Config"/> it can outlive the run.
/// </summary>
public abstract class Variable : DataAsset
{
    static readonly Dictionary<string, Variable> s_byName = new(StringComparer.Ordinal);
    static IReadOnlyList<Variable> s_all = [];

    [Authored] string m_configName = "";

    /// <summary>From 1 on in the order of the list; the channel of the variable's events. 0 while it isn't registered.</summary>
    public int Key { get; private set; }

    /// <summary>Kept on the disk.</summary>
    [Authored] public bool IsPersistent { get; set; }

    /// <summary>Reads and writes go through <see cref="Config"/>, where a remote value may take the place of this one.</summary>
    [Authored] public bool UseConfig { get; set; } = true;

    /// <summary>Kept in the cloud save, too. Needs <see cref="IsPersistent"/>: without it each start sends the default.</summary>
    [Authored] public bool IsSynced { get; set; }

    /// <summary>The name in lists of settings and debug views.</summary>
    [Authored] public string DisplayName { get; set; } = "";

    [Authored] public string DisplayGroup { get; set; } = "";

    [Authored] public int DisplayOrder { get; set; }

    /// <summary>Where a debug view that has folders shows the variable.</summary>
    [Authored] public string Path { get; set; } = "";

    /// <summary>The key of the value in <see cref="Config"/>: the variable's own name unless another one is authored.</summary>
    public string ConfigName
    {
        get => string.IsNullOrWhiteSpace(m_configName) ? Name : m_configName;
        set => m_configName = value;
    }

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

    public abstract Type GetDataType();

    public abstract object? GetValueAsObject();

    public abstract object? GetDefaultValueAsObject();

    /// <summary>The object must be of the variable's own type.</summary>
    public abstract void SetValueAsObject(object value);

    /// <summary>Adds to a number, whatever its type; other variables stay as they are.</summary>
    public virtual void AddValueAsObject(object value)
    {
    }

    public abstract void ResetToDefault();

    /// <summary>Lets the value in memory be the default for the rest of the run.</summary>
    public abstract void ApplyValueAsDefault();

    /// <summary>Writes the value in memory to the settings; if asked, the value that counts now.</summary>
    public abstract void SetToConfig(bool reloadFirst = false);

    /// <summary>Copies the value in memory into the global save under the asset's name, bypassing the settings.</summary>
    public abstract void Save();

    /// <summary>Restores what <see cref="Save"/> stored, if anything, without notifying listeners.</summary>
    public abstract void Load();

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

    /// <summary>Takes the stored value, or stores the default where there is none.</summary>
    protected abstract void RuntimeInitialize();

    static void CheckInitialized()
    {
        if (!IsInitialized)
            throw new InvalidOperationException("Variable service is not initialized. Wait for VariableService to initialize.");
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
