/*
 * Holds the process-wide back end choice, which starts as Unknown, and gives it out as an enum
 * value or as a short or long name. Both ways of setting it end in the property setter, which also
 * passes it to the crash reporter.
 */
using Engine.Device;

namespace Foundation;

/// <summary>The environment of this run, set once while the third-party services start.</summary>
public static class ApplicationEnvironment
{
    static BackendEnvironment s_environment = BackendEnvironment.Unknown;

    public static BackendEnvironment Current
    {
        get => s_environment;
        set
        {
            s_environment = value;
            Platform.CrashReporter.SetKey("environment", value.ToString().ToLowerInvariant());
        }
    }

    public static BackendEnvironment GetEnvironment() => Current;

    /// <summary>
    /// Adds a log line; assigning Current directly skips it.
    /// </summary>
    public static void SetEnvironment(BackendEnvironment environment)
    {
        Log.Message($"Setting application environment to: {environment}");
        Current = environment;
    }

    /// <summary>
    /// Throws while the environment is Unknown, so it must be set before either name is asked for.
    /// </summary>
    public static string GetEnvironmentAsShortString() => Current switch
    {
        BackendEnvironment.Development => "dev",
        BackendEnvironment.Production => "prod",
        _ => throw Unknown(),
    };

    public static string GetEnvironmentAsString() => Current switch
    {
        BackendEnvironment.Development => "development",
        BackendEnvironment.Production => "production",
        _ => throw Unknown(),
    };

    static ArgumentOutOfRangeException Unknown() => new(nameof(Current), Current, $"Unknown environment value: {Current}");
}
