using Engine.Objects;

namespace Foundation;

/// <summary>A <see cref="Variable"/> of one type of value.</summary>
public abstract class Variable<T> : Variable
{
    /// <summary>References to engine objects can't be stored and live in memory alone.</summary>
    static readonly bool s_isStorable = Config.IsValidType<T>();

    /// <summary>Write every change to the log.</summary>
    [Authored] bool m_logChanges;

    T? m_value;
    Variable<T>? m_original;

    [Authored] public T? DefaultValue { get; set; }

    /// <summary>
    /// The game-wide value, whichever copy of the asset is read. A write that changes nothing notifies nobody; one that fails is
    /// logged.
    /// </summary>
    public T? Value
    {
        get => Original.ValueNoDuplicateCheck;
        set => Original.ValueNoDuplicateCheck = value;
    }

    /// <summary>The value of this very copy.</summary>
    public T? ValueNoDuplicateCheck
    {
        get => UseConfig && s_isStorable ? Config.Get(ConfigName, m_value, ReadFlags) : m_value;
        set
        {
            try
            {
                Write(value);
            }
            catch (Exception exception)
            {
                Log.Exception(new InvalidOperationException(
                    $"Failed to set value for {Name} of type {typeof(T).Name} with value {value}", exception));
            }
        }
    }

    public ConfigFlags ReadFlags => IsSynced ? ConfigFlags.Synced : IsPersistent ? ConfigFlags.Default : ConfigFlags.None;

    ConfigFlags WriteFlags => IsSynced ? ConfigFlags.Synced : IsPersistent ? ConfigFlags.Default : ConfigFlags.DontSave;

    /// <summary>The copy that the variable service holds.</summary>
    Variable<T> Original
    {
        get
        {
            if (Key > 0) return this;
            if (m_original == null || m_original.Key == 0) m_original = Get<Variable<T>>(Name);
            return m_original;
        }
    }

    /// <summary>Changes the memory of this copy and nothing else.</summary>
    public void SetValueWithoutNotify(T? value) => m_value = value;

    public override void ResetToDefault() => Value = DefaultValue;

    public override void ApplyValueAsDefault() => DefaultValue = m_value;

    public override Type GetDataType() => typeof(T);

    public override object? GetValueAsObject() => Value;

    public override object? GetDefaultValueAsObject() => DefaultValue;

    public override void SetValueAsObject(object value) => Value = (T)value;

    public override void SetToConfig(bool reloadFirst = false)
    {
        if (reloadFirst) m_value = Value;
        if (s_isStorable) Config.Set(ConfigName, m_value, WriteFlags);
    }

    public override void Save()
    {
        if (s_isStorable) GlobalSave.CurrentFile.Write(Name, m_value);
    }

    public override void Load()
    {
        if (s_isStorable && GlobalSave.HasKey(Name)) m_value = GlobalSave.CurrentFile.Read<T>(Name);
    }

    protected override void RuntimeInitialize()
    {
        m_value = DefaultValue;
        // Asked as the variable reads, the cloud save included: a default must not take the place of a value that only
        // the disk has lost.
        if (IsPersistent && s_isStorable && Config.TryGet(ConfigName, ReadFlags, out T? stored)) m_value = stored;
        else SetToConfig();
    }

    protected virtual bool ValueEquals(T? other) => EqualityComparer<T>.Default.Equals(ValueNoDuplicateCheck, other);

    void Write(T? value)
    {
        if (IsDestroyed)
        {
            const string text = "'This' reference in variable setter is null";
            Log.Warning(text, this);
            if (!Service.AppIsQuitting) Log.Exception(new InvalidOperationException(text), this);
            return;
        }
        if (ValueEquals(value))
        {
            if (m_logChanges) Log.Message($"Variable {Name} value is the same: {value}", this);
            return;
        }

        if (m_logChanges) Log.Message($"Variable {Name} changed from {ValueNoDuplicateCheck} to {value}", this);
        var change = new ChangeEvent<T?>(Key, m_value, value);
        m_value = value;
        if (UseConfig) SetToConfig();
        Events.SendEvent(ref change, Key);
    }
}
