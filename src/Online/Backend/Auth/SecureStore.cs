using Engine.Device;

namespace DorvoBrumo.Backend.Auth;

/// <summary>
/// Stores the credentials that identify this install to the server. Each server finds only its own: another one could use them,
/// and has them forgotten when it refuses them. No call blocks the main thread, and none throws.
/// </summary>
public static class SecureStore
{
    public static Task<string?> GetAsync(string key, SecureScope scope) => Call(key, scope, static (store, name) => store.Get(name));

    public static Task<bool> SetAsync(string key, string value, SecureScope scope) =>
        Call(key, scope, (store, name) => store.Set(name, value));

    public static Task<bool> DeleteAsync(string key, SecureScope scope) =>
        Call(key, scope, static (store, name) => store.Delete(name));

    static Task<T> Call<T>(string key, SecureScope scope, Func<ISecureStore, string, T> call)
    {
        var store = Platform.SecureStore;
        string name = (scope == SecureScope.DeviceOnly ? "device-only/" : "") + key;
        if (BackendConfig.ServerName is { Length: > 0 } server) name += "@" + server;
        return Task.Run(() => call(store, name));
    }
}

/// <summary>How long a secret has to last.</summary>
public enum SecureScope
{
    None = 0,

    /// <summary>Beyond a reinstall, where the system can.</summary>
    Persistent = 1,

    /// <summary>Never to be carried to another device.</summary>
    DeviceOnly = 2,
}
