using System.Globalization;
using Engine.Logging;
using Foundation.Timing;
using Jint;

namespace Foundation.JS;

/// <summary>
/// Creates the sandboxed JavaScript engines in which policy scripts run. An engine belongs to one thread at a time; the functions
/// for settings work on the main thread only. The first engine takes half a second to create, so <see cref="WarmUp"/> does that
/// on a worker.
/// </summary>
public static class JS
{
    const string WritablePrefix = "js_";

    /// <summary>Limits of one run; they begin anew with each call into the script.</summary>
    const int MaxStatements = 8192;
    const int MaxCallDepth = 32;
    const long MaxAllocatedBytes = 64 << 20;

    /// <summary>
    /// The memory limit is checked between statements, too late for built-ins that allocate gigabytes in one step.
    /// </summary>
    const string RemoveBulkAllocators = """
        for (const name of Object.getOwnPropertyNames(globalThis))
          if (name.lastIndexOf("Array") > 0 || name === "ArrayBuffer" || name === "ShadowRealm") delete globalThis[name];
        String.prototype.repeat = function (count) {
          const text = String(this);
          return "".padEnd(text.length * Math.trunc(count), text);
        };
        """;

    static readonly TimeSpan s_maxDuration = TimeSpan.FromSeconds(1);

    /// <summary>
    /// Keys of credentials end like this. They are hidden from scripts, since a script's result is sent to analytics.
    /// </summary>
    static readonly string[] s_credentialEndings = ["_token", "_api_key", "_sdk_key", "_secret", "_password"];

    public static Jint.Engine CreateEngine()
    {
        var engine = new Jint.Engine(static options =>
        {
            options.Culture = CultureInfo.InvariantCulture;
            options.Constraint(new TimeLimit(s_maxDuration)).MaxStatements(MaxStatements).LimitRecursion(MaxCallDepth);

            // A single call of a built-in function counts as one statement, however long it takes and whatever it allocates.
            options.LimitMemory(MaxAllocatedBytes).RegexTimeoutInterval(s_maxDuration);
            options.CatchClrExceptions(static exception => exception is JSException);
        });
        engine.Execute(RemoveBulkAllocators);
        RegisterBuiltInElements(engine);
        return engine;
    }

    /// <summary>
    /// Runs a script in a throwaway engine, so that the interpreter is compiled before the main thread needs it.
    /// </summary>
    /// <param name="rehearse">Makes the calls that the script will get later.</param>
    public static void WarmUp(string source, Action<Jint.Engine>? rehearse = null)
    {
        try
        {
            var engine = CreateEngine().Execute(source);
            rehearse?.Invoke(engine);
        }
        catch (Exception)
        {
            // The engine that really runs the script reports what is wrong with it.
        }
    }

    public static void RegisterBuiltInElements(Jint.Engine engine) => engine
        .SetValue("log", static (object? value) => EngineLog.Message($"[JS] {value}"))
        .SetValue("logerr", static (object? value) => EngineLog.Error($"[JS] {value}"))
        .SetValue("logex", static (object? value) => EngineLog.Exception(new JSException(value?.ToString())))
        .SetValue("throw", new Action<object?>(static value => throw new JSException(value?.ToString())))
        .SetValue("assert", Assert)
        .SetValue("getStr", Get<string>)
        .SetValue("getBool", Get<bool>)
        .SetValue("getNumber", Get<double>)
        .SetValue("keyExists", static (string? key) => IsReadable(key) && Config.Exists(key!))
        .SetValue("setStr", Set<string>)
        .SetValue("setBool", Set<bool>)
        .SetValue("setNumber", Set<double>)
        .SetValue("getUnixMs", static () => (double)TimeUtility.UnixMilliseconds);

    public static void EnsureKeyValidForWrite(string? key)
    {
        if (key == null) throw new JSException("Key cannot be null");
        if (!key.StartsWith(WritablePrefix, StringComparison.Ordinal)) throw new JSException("Key must start with 'js_'");
    }

    static void Assert(bool condition, string? message)
    {
        if (!condition) throw new JSException(message);
    }

    static T Get<T>(string? key) where T : notnull =>
        IsReadable(key) && Config.TryGet(key!, out T? value) ? value! : throw new JSException("Key not found: " + key);

    static void Set<T>(string? key, T? value)
    {
        EnsureKeyValidForWrite(key);
        Config.Set(key!, value ?? throw new JSException("Value cannot be null"));
        GlobalSave.SaveToDisk();
    }

    static bool IsReadable(string? key)
    {
        if (key == null) throw new JSException("Key cannot be null");
        if (key.StartsWith(WritablePrefix, StringComparison.Ordinal)) return true;
        return !string.IsNullOrWhiteSpace(key)
            && !s_credentialEndings.Any(end => key.EndsWith(end, StringComparison.OrdinalIgnoreCase));
    }
}
