using Engine.Objects;

namespace Foundation;

/// <summary>
/// A value with a name, authored as an asset: the coins, the level, a switch in the settings. Everybody who holds the asset
/// or knows its name reads and writes the same value. Through <see cref="Config"/> it can outlive the run.
/// </summary>
public abstract partial class Variable : DataAsset
{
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

    /// <summary>Takes the stored value, or stores the default where there is none.</summary>
    protected abstract void RuntimeInitialize();
}
