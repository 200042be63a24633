using Engine.Device;

namespace DorvoBrumo.Backend.Auth;

/// <summary>
/// Stores the credentials that identify this install to the server. Each server finds only its own: another one could use them,
/// and has them forgotten when it refuses them. No call blocks the main thread, and none throws.
/// </summary>
public static class SecureStore
{
    /// <summary>The first server that was played on. Its credentials have the names that older versions gave them.</summary>
    const string FirstServerKey = "qeb.first_server";

    public static Task<string?> GetAsync(string key, SecureScope scope) => Call(key, scope, static (store, name) => store.Get(name));

    public static Task<bool> SetAsync(string key, string value, SecureScope scope) =>
        Call(key, scope, (store, name) => store.Set(name, value));

    public static Task<bool> DeleteAsync(string key, SecureScope scope) =>
        Call(key, scope, static (store, name) => store.Delete(name));

    static Task<T> Call<T>(string key, SecureScope scope, Func<ISecureStore, string, T> call)
    {
        var (store, server) = (Platform.SecureStore, BackendConfig.ServerName);
        string name = scope == SecureScope.DeviceOnly ? "device-only/" + key : key;
        return Task.Run(() => call(store, IsFirst(store, server) ? name : $"{name}@{server}"));
    }

    static bool IsFirst(ISecureStore store, string server)
    {
        if (store.Get(FirstServerKey) is { } first) return first == server;
        store.Set(FirstServerKey, server);
        return true;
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
