using System.Diagnostics.CodeAnalysis;

namespace Engine.Device;

/// <summary>
/// Access to the operating system's services, besides graphics and sound. The program installs the real ones at its start; until
/// then, and in tests, they are in-process stand-ins.
/// </summary>
public static class Platform
{
    static Platform() => Reset();

    public static DeviceFacts Facts { get; set; }

    public static IBrowser Browser { get; set; }

    public static IShare Share { get; set; }

    public static INetwork Network { get; set; }

    public static INotifications Notifications { get; set; }

    public static IReviews Reviews { get; set; }

    public static IErrorReporter ErrorReporter { get; set; }

    public static ICrashReporter CrashReporter { get; set; }

    public static ISecureStore SecureStore { get; set; }

    public static IVibrator Vibrator { get; set; }

    /// <summary>Another machine, with nothing stored on it. A fresh start of the program leaves it as it is.</summary>
    [MemberNotNull(nameof(Facts), nameof(Browser), nameof(Share), nameof(Network), nameof(Notifications), nameof(Reviews))]
    [MemberNotNull(nameof(ErrorReporter), nameof(CrashReporter), nameof(SecureStore), nameof(Vibrator))]
    public static void Reset()
    {
        Facts = new();
        Browser = new NoShell();
        Share = new NoShell();
        Network = new NoNetwork();
        Notifications = new SilentNotifications();
        Reviews = new NoReviews();
        ErrorReporter = new NoReporter();
        CrashReporter = new NoReporter();
        SecureStore = new MemorySecureStore();
        Vibrator = new NoVibrator();
    }

    sealed class NoShell : IBrowser, IShare
    {
        public bool Open(string address) => false;

        public void ShareText(string text) => Clipboard.Current.Text = text;

        public void ShareFile(string path) { }
    }

    sealed class NoVibrator : IVibrator
    {
        public bool IsPresent => false;

        public bool HasAmplitudeControl => false;

        public void Vibrate(int milliseconds, int amplitude) { }

        public void Cancel() { }
    }

    sealed class NoReviews : IReviews
    {
        public void Request(Action<bool> onEnded) => onEnded(false);
    }

    sealed class NoNetwork : INetwork
    {
        public Reachability Reachability => Reachability.None;
    }
}

/// <summary>The system's dialog for rating the game.</summary>
public interface IReviews
{
    /// <summary>The system decides whether it shows anything.</summary>
    /// <param name="onEnded">Called once, on the main thread; false if the system knows no reviews or failed.</param>
    void Request(Action<bool> onEnded);
}
