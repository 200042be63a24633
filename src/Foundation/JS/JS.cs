using Foundation.Timing;
using Jint.Native;

namespace Foundation.JS;

/// <summary>
/// Creates the sandboxed JavaScript engines in which policy scripts run, and runs them. The first engine takes half a second to
/// create, so <see cref="WarmUp"/> does that on a worker.
/// </summary>
public static class JS
{
    /// <summary>A number of that size which a script keeps is a time that <c>getUnixMs</c> gave.</summary>
    [SavedTime] const string WritablePrefix = "js_";

    /// <summary>A script remembers a few numbers and names; they are written with the rest of the player's save.</summary>
    const int MaxStoredKeys = 200, MaxStoredText = 1000;

    const int MaxLoggedText = 1000;

    static readonly TimeSpan s_maxDuration = TimeSpan.FromSeconds(1), s_maxWarmUp = TimeSpan.FromSeconds(10);

    /// <summary>
    /// Keys of credentials end like this. They are hidden from scripts, since a script's result is sent to analytics.
    /// </summary>
    static readonly string[] s_credentialEndings = ["_token", "_api_key", "_sdk_key", "_secret", "_password"];

    /// <summary>A new engine that has run the script. Call it, and whatever it declares, within <see cref="Run"/>.</summary>
    public static Jint.Engine Load(string source) => CreateEngine().Execute(MeteredSource.Of(source));

    /// <summary>For scripts from outside the game, use <see cref="Load"/>. An engine belongs to one thread at a time.</summary>
    public static Jint.Engine CreateEngine()
    {
        var engine = Sandbox.CreateEngine(s_maxDuration);
        RegisterBuiltInElements(engine);
        return engine;
    }

    /// <summary>
    /// Loads or calls a script and reads its answer, all within a second, whatever the script does. The work is done on another
    /// thread while the caller waits.
    /// </summary>
    /// <exception cref="TimeoutException">The engine must not be used again, as the script may still be running.</exception>
    public static T Run<T>(Func<T> work) => ScriptRun.Run(work, s_maxDuration);

    /// <summary>
    /// Runs a script in a throwaway engine, so that the interpreter is compiled before the main thread needs it.
    /// </summary>
    /// <param name="rehearse">Makes the calls that the script will get later, and gives the answers.</param>
    public static void WarmUp(string source, Func<Jint.Engine, JsValue[]>? rehearse = null)
    {
        try
        {
            ScriptRun.Run(() =>
            {
                var engine = Load(source);
                if (rehearse != null) Array.ForEach(rehearse(engine), static answer => answer.Read());
                return engine;
            }, s_maxWarmUp);
        }
        catch (Exception)
        {
            // The engine that really runs the script reports what is wrong with it.
        }
    }

    public static void RegisterBuiltInElements(Jint.Engine engine) => engine
        .SetValue("log", static (string? text) => Log.Message($"[JS] {Shorten(text)}"))
        .SetValue("logerr", static (string? text) => Log.Error($"[JS] {Shorten(text)}"))
        .SetValue("logex", static (string? text) => Log.Exception(new JSException(Shorten(text))))
        .SetValue("throw", new Action<string?>(static text => throw new JSException(Shorten(text))))
        .SetValue("assert", Assert)
        .SetValue("getStr", Get<string>)
        .SetValue("getBool", Get<bool>)
        .SetValue("getNumber", Get<double>)
        .SetValue("keyExists", static (string? key) => IsReadable(key) && ScriptRun.OnCaller(() => Config.Exists(key!)))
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
        if (!condition) throw new JSException(Shorten(message));
    }

    static T Get<T>(string? key) where T : notnull => IsReadable(key)
        ? ScriptRun.OnCaller(() => Config.TryGet(key!, out T? value) ? value! : throw KeyNotFound(key))
        : throw KeyNotFound(key);

    static void Set<T>(string? key, T? value)
    {
        EnsureKeyValidForWrite(key);
        if (value == null) throw new JSException("Value cannot be null");
        if (key!.Length > MaxStoredText || value is string { Length: > MaxStoredText })
            throw new JSException($"Keys and values have at most {MaxStoredText} characters");
        ScriptRun.OnCaller(() =>
        {
            if (!Config.Exists(key) && CountStoredKeys() >= MaxStoredKeys)
                throw new JSException($"Scripts can store at most {MaxStoredKeys} values");
            Config.Set(key, value);
            GlobalSave.SaveToDisk();
            return true;
        });
    }

    static int CountStoredKeys()
    {
        List<string> keys = [];
        GlobalSave.GetKeys(keys);
        return keys.Count(static key => key.StartsWith(WritablePrefix, StringComparison.Ordinal));
    }

    static JSException KeyNotFound(string? key) => new("Key not found: " + Shorten(key));

    static bool IsReadable(string? key)
    {
        if (key == null) throw new JSException("Key cannot be null");
        if (key.StartsWith(WritablePrefix, StringComparison.Ordinal)) return true;
        return !string.IsNullOrWhiteSpace(key)
            && !s_credentialEndings.Any(end => key.EndsWith(end, StringComparison.OrdinalIgnoreCase));
    }

    static string? Shorten(string? text) => text?.Length > MaxLoggedText ? text[..MaxLoggedText] + "…" : text;
}

/// <summary>The only error of the game that a script can catch; all others pass through it to its caller.</summary>
public class JSException(string? message) : Exception(message);
