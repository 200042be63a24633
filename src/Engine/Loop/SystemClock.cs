using System.Runtime.InteropServices;
using System.Runtime.Versioning;
using System.Security;
using Engine.Logging;
using Microsoft.Win32;

namespace Engine.Loop;

/// <summary>The clocks of the machine that the game runs on.</summary>
public sealed partial class SystemClock : MachineClock
{
    const int LinuxBootTime = 7, MacMonotonicRaw = 4, LinuxNotSynchronized = 5;

    /// <summary>More than the system's record about its clock has anywhere. All zeros only read it.</summary>
    const int ClockRecordLength = 512;

    public static readonly SystemClock Instance = new();

    SystemClock() { }

    public override TimeSpan SinceBoot =>
        OperatingSystem.IsLinux() ? Read(LinuxBootTime)
        : OperatingSystem.IsMacOS() ? Read(MacMonotonicRaw)
        : OperatingSystem.IsWindows() ? TimeSpan.FromMilliseconds(GetTickCount64())
        : TimeSpan.FromMilliseconds(Environment.TickCount64);

    public override string BootId => field ??= ReadBootId();

    public override bool? IsSynchronized
    {
        get
        {
            if (!OperatingSystem.IsLinux()) return null;
            Span<byte> record = stackalloc byte[ClockRecordLength];
            record.Clear();
            int state = AdjustTime(ref record[0]);
            return state < 0 ? null : state != LinuxNotSynchronized;
        }
    }

    static TimeSpan Read(int clock) =>
        GetTime(clock, out var time) == 0 ? TimeSpan.FromSeconds(time.Seconds) + new TimeSpan(time.Nanoseconds / 100)
        : TimeSpan.FromMilliseconds(Environment.TickCount64);

    static string ReadBootId()
    {
        try
        {
            return OperatingSystem.IsLinux() ? File.ReadAllText("/proc/sys/kernel/random/boot_id").Trim()
                : OperatingSystem.IsWindows() ? ReadSessionName()
                : "";
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or SecurityException)
        {
            EngineLog.Message($"The system doesn't tell its boots apart: {exception.Message}");
            return "";
        }
    }

    /// <summary>
    /// Windows numbers its boots only where it prefetches programs. So a random name is kept in a part of the registry that is gone
    /// once the player has logged off.
    /// </summary>
    [SupportedOSPlatform("windows")]
    static string ReadSessionName()
    {
        const string Name = "Session";
        using var key = Registry.CurrentUser.CreateSubKey($@"Software\{App.Identifier}.Clock", true, RegistryOptions.Volatile);
        if (key.GetValue(Name) is not string session) key.SetValue(Name, session = Guid.NewGuid().ToString("N"));
        return session;
    }

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int GetTime(int clock, out TimeSpec time);

    [LibraryImport("libc", EntryPoint = "adjtimex")]
    private static partial int AdjustTime(ref byte record);

    [LibraryImport("kernel32")]
    private static partial ulong GetTickCount64();

    [StructLayout(LayoutKind.Sequential)]
    readonly struct TimeSpec
    {
        public readonly nint Seconds, Nanoseconds;
    }
}
