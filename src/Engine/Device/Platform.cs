namespace Engine.Device;

/// <summary>
/// Access to the operating system's services, besides graphics and sound. The program installs the real ones at its start; until
/// then, and in tests, they are in-process stand-ins.
/// </summary>
public static class Platform
{
    public static DeviceFacts Facts { get; set; } = new();

    public static IBrowser Browser { get; set; } = new NoShell();

    public static IShare Share { get; set; } = new NoShell();

    public static INetwork Network { get; set; } = new NoNetwork();

    public static INotifications Notifications { get; set; } = new SilentNotifications();

    public static IReviews Reviews { get; set; } = new NoReviews();

    public static IErrorReporter ErrorReporter { get; set; } = new NoReporter();

    public static ICrashReporter CrashReporter { get; set; } = new NoReporter();

    public static ISecureStore SecureStore { get; set; } = new MemorySecureStore();

    public static IVibrator Vibrator { get; set; } = new NoVibrator();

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
