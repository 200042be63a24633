using System.Globalization;
using Foundation.Timing;
using Jint;
using Jint.Runtime.Interop;

namespace Foundation.JS;

/// <summary>
/// Creates the JavaScript engines in which policy scripts run. The first one takes half a second to create, so
/// <see cref="WarmUp"/> does that on a worker.
/// </summary>
public static class JS
{
    const string WritablePrefix = "js_";

    /// <summary>
    /// Keys of credentials end like this. They are hidden from scripts, since a script's result is sent to analytics.
    /// </summary>
    static readonly string[] s_credentialEndings = ["_token", "_api_key", "_sdk_key", "_secret", "_password"];

    /// <summary>
    /// Each run of a script in it, and each call, has the same limits; one that exceeds them throws. An engine belongs to one thread at
    /// a time.
    /// </summary>
    public static Jint.Engine CreateEngine()
    {
        var engine = new Jint.Engine(static options =>
        {
            options.Culture = CultureInfo.InvariantCulture;
            options.TimeoutInterval(TimeSpan.FromSeconds(1)).MaxStatements(8192).LimitRecursion(32);
            options.LimitMemory(4 << 20).MaxArraySize(1 << 16).RegexTimeoutInterval(TimeSpan.FromSeconds(0.25));
            options.Constraints.StackOverflowGuard = true;
            options.CatchClrExceptions(static exception => exception is JSException);

            // What scripts pass to the built-in functions is converted as JavaScript does it: '' is false, and 'x' is true.
            options.Interop.ValueCoercion = ValueCoercionType.All;
        });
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
        .SetValue("log", static (string? text) => Log.Message($"[JS] {text}"))
        .SetValue("logerr", static (string? text) => Log.Error($"[JS] {text}"))
        .SetValue("logex", static (string? text) => Log.Exception(new JSException(text)))
        .SetValue("throw", new Action<string?>(static text => throw new JSException(text)))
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
        if (value == null) throw new JSException("Value cannot be null");
        Config.Set(key!, value);
        GlobalSave.SaveToDisk();
    }

    static bool IsReadable(string? key)
    {
        if (key == null) throw new JSException("Key cannot be null");
        return key.StartsWith(WritablePrefix, StringComparison.Ordinal)
            || !s_credentialEndings.Any(end => key.EndsWith(end, StringComparison.OrdinalIgnoreCase));
    }
}

/// <summary>The only error of the game that a script can catch; all others pass through it to its caller.</summary>
public class JSException(string? message) : Exception(message);
