/*
 * Serves settings from a dictionary authored in the scene, once it has registered itself with
 * Config at start. A missing key yields the caller's default or false, depending on the method.
 */
using System.Diagnostics.CodeAnalysis;

namespace Foundation;

/// <summary>Settings defined in a scene. They override the same keys in all other repositories.</summary>
public sealed class KeyValueListRepository : Component, IConfigReader
{
    [Authored] Dictionary<string, string> m_values = [];

    public int Order => -1000;

    /// <inheritdoc cref="IConfigRepo.RequiredFlags"/>
    [Authored] public uint RequiredFlags { get; set; }

    /// <inheritdoc cref="IConfigRepo.RequiredReadFlags"/>
    [Authored] public uint RequiredReadFlags { get; set; }

    ConfigFlags IConfigRepo.RequiredFlags => RequiredFlags;

    ConfigFlags IConfigRepo.RequiredReadFlags => RequiredReadFlags;

    /// <summary>
    /// Whatever reads Config before this has run doesn't get these values, even in another
    /// component's OnStart.
    /// </summary>
    public override void OnStart() => Config.AddRepo(this);

    public string Read(string key, string defaultValue) => m_values.GetValueOrDefault(key, defaultValue);

    public bool TryRead(string key, [NotNullWhen(true)] out string? value) => m_values.TryGetValue(key, out value);

    public bool KeyExists(string key) => m_values.ContainsKey(key);

    /// <summary>
    /// Appends to the caller's list and keeps what is already in it.
    /// </summary>
    public void GetKeys(List<string> keys) => keys.AddRange(m_values.Keys);
}
