using Engine.Device;

namespace Foundation.Tests.Haptics;

/// <summary>Records a motor's commands: "ms:amplitude", or "stop".</summary>
sealed class Motor : IVibrator
{
    readonly List<string> m_calls = [];

    public bool IsPresent { get; set; } = true;

    public bool HasAmplitudeControl { get; set; } = true;

    public string Calls
    {
        get { lock (m_calls) return string.Join(" ", m_calls); }
    }

    public void Vibrate(int milliseconds, int amplitude) => Add($"{milliseconds}:{amplitude}");

    public void Cancel() => Add("stop");

    void Add(string call)
    {
        lock (m_calls) m_calls.Add(call);
    }
}
