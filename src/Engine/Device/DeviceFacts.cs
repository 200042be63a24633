using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Engine.Device;

/// <summary>Information about the machine that the game runs on.</summary>
public sealed record DeviceFacts
{
    /// <summary>Identifies this install; generated at the first start and kept.</summary>
    public string Id { get; init; } = "unknown";

    /// <summary>The computer's name. It often holds the player's own, so keep it out of logs and reports.</summary>
    public string Name { get; init; } = Environment.MachineName;

    public string Model { get; init; } = $"Desktop {RuntimeInformation.OSArchitecture}";

    /// <summary>"Windows", "macOS" or "Linux".</summary>
    public string SystemName { get; init; } =
        System.OperatingSystem.IsWindows() ? "Windows" : System.OperatingSystem.IsMacOS() ? "macOS" : "Linux";

    /// <summary>The system's full name with its version.</summary>
    public string OperatingSystem { get; init; } = RuntimeInformation.OSDescription;

    /// <summary>The player's language and country, such as "pt-BR"; just the language if no country is set.</summary>
    public string Culture { get; init; } = PreferredCulture();

    /// <summary>Two letters, such as "en".</summary>
    public string Language { get; init; } = PreferredCulture()[..2];

    public int MemoryMegabytes { get; init; } = (int)Math.Min(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20, int.MaxValue);

    public int ProcessorCount { get; init; } = Environment.ProcessorCount;

    /// <summary>The program that installed the game; a desktop has none.</summary>
    public string InstallerName { get; init; } = "";

    public string GraphicsDevice { get; init; } = "";

    /// <summary>From 0 to 1, or -1 if unknown.</summary>
    public float BatteryLevel { get; init; } = -1;

    /// <summary>"Unknown", "Charging", "Discharging", "NotCharging" or "Full".</summary>
    public string BatteryStatus { get; init; } = "Unknown";

    // The program runs in the invariant culture, in which .NET doesn't tell the player's. On Linux these variables do, the first that
    // is set: LANGUAGE lists the languages that desktops show their texts in, and the others may just name the country.
    static string PreferredCulture()
    {
        string locale = Read("LANGUAGE")?.Split(':')[0] ?? Read("LC_ALL") ?? Read("LC_MESSAGES") ?? Read("LANG") ?? PreferredLocale();
        string[] parts = locale.Split('.', '@')[0].Split('_', '-');
        if (!IsCode(parts[0])) return "en";
        string language = parts[0].ToLowerInvariant();
        return parts.Length > 1 && IsCode(parts[1]) ? $"{language}-{parts[1].ToUpperInvariant()}" : language;

        static string? Read(string name) => Environment.GetEnvironmentVariable(name) is { Length: > 0 } value ? value : null;
        static bool IsCode(string text) => text.Length == 2 && text.All(char.IsAsciiLetter);
    }

    static unsafe string PreferredLocale()
    {
        using var locales = SDL_GetPreferredLocales();
        if (locales is not { Count: > 0 }) return "";
        return $"{Marshal.PtrToStringUTF8((nint)locales[0].language)}_{Marshal.PtrToStringUTF8((nint)locales[0].country)}";
    }
}
