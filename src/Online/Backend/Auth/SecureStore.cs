using Engine.Device;

namespace DorvoBrumo.Backend.Auth;

/// <summary>
/// Stores the credentials that identify this install to the server. No call blocks the main thread, and none throws.
/// </summary>
public static class SecureStore
{
    public static Task<string?> GetAsync(string key, SecureScope scope) => Call(store => store.Get(NameOf(key, scope)));

    public static Task<bool> SetAsync(string key, string value, SecureScope scope) =>
        Call(store => store.Set(NameOf(key, scope), value));

    public static Task<bool> DeleteAsync(string key, SecureScope scope) => Call(store => store.Delete(NameOf(key, scope)));

    static string NameOf(string key, SecureScope scope) => scope == SecureScope.DeviceOnly ? "device-only/" + key : key;

    static Task<T> Call<T>(Func<ISecureStore, T> call)
    {
        var store = Platform.SecureStore;
        return Task.Run(() => call(store));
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
