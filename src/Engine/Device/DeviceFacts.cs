using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Engine.Device;

/// <summary>Information about the machine that the game runs on.</summary>
public sealed record DeviceFacts
{
    /// <summary>Identifies this install; generated at the first start and kept.</summary>
    public string Id { get; init; } = "unknown";

    public string Name { get; init; } = Environment.MachineName;

    public string Model { get; init; } = $"Desktop {RuntimeInformation.OSArchitecture}";

    public string OperatingSystem { get; init; } = RuntimeInformation.OSDescription;

    /// <summary>Two letters, such as "en".</summary>
    public string Language { get; init; } = SystemLanguage();

    public int MemoryMegabytes { get; init; } = (int)Math.Min(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20, int.MaxValue);

    public int ProcessorCount { get; init; } = Environment.ProcessorCount;

    /// <summary>The program that installed the game; a desktop has none.</summary>
    public string InstallerName { get; init; } = "";

    public string GraphicsDevice { get; init; } = "";

    /// <summary>From 0 to 1, or -1 if unknown.</summary>
    public float BatteryLevel { get; init; } = -1;

    /// <summary>"Unknown", "Charging", "Discharging", "NotCharging" or "Full".</summary>
    public string BatteryStatus { get; init; } = "Unknown";

    // The program runs in the invariant culture, in which .NET doesn't tell the player's language.
    static string SystemLanguage()
    {
        string? locale = Environment.GetEnvironmentVariable("LC_ALL") ?? Environment.GetEnvironmentVariable("LANG");
        if (string.IsNullOrEmpty(locale)) locale = PreferredLocale();
        return locale.Length >= 2 && char.IsAsciiLetter(locale[0]) && char.IsAsciiLetter(locale[1])
            && (locale.Length == 2 || !char.IsAsciiLetter(locale[2]))
            ? locale[..2].ToLowerInvariant()
            : "en";
    }

    static unsafe string PreferredLocale()
    {
        using var locales = SDL_GetPreferredLocales();
        return locales is { Count: > 0 } ? Marshal.PtrToStringUTF8((nint)locales[0].language) ?? "" : "";
    }
}
