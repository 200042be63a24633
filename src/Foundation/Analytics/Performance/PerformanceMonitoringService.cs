using System.Text;
using Engine.Loop;
using Engine.Objects;
using Foundation.Performance;
using Foundation.Timing;
using Foundation.Unmanaged;

namespace Foundation;

/// <summary>Logs frame rate and memory use after each minute of play.</summary>
public sealed class PerformanceMonitoringService : Service<PerformanceMonitoringService>
{
    const float SlowFrameMilliseconds = 50;

    readonly StringBuilder m_stringBuilder = new(256);

    [Authored] float m_reportInterval = 60;
    [Authored] int m_minSampleCountPerReport = 20;

    int m_sampleCount;
    int m_slowFrameCount;
    double m_sumFrameTime;
    float m_reportTimer;

    /// <summary>Seconds since the last picture that the player saw.</summary>
    float m_sincePicture;

    /// <param name="frameTime">Milliseconds.</param>
    public void RecordSample(float frameTime)
    {
        m_sampleCount++;
        m_sumFrameTime += frameTime;
        if (frameTime > SlowFrameMilliseconds) m_slowFrameCount++;
    }

    public override void OnLateUpdate()
    {
        base.OnLateUpdate();
        m_sincePicture = App.HasFocus ? m_sincePicture + TimeUtility.UnscaledDeltaTime : 0;
        // What isn't drawn only catches up with the clock.
        if (!App.HasFocus || !FrameLoop.IsDrawing) return;
        RecordSample(m_sincePicture * 1000);
        m_reportTimer += m_sincePicture;
        m_sincePicture = 0;
        if (m_reportTimer < m_reportInterval || m_sampleCount < m_minSampleCountPerReport) return;
        Log.Message(WriteReport());
        (m_reportTimer, m_sampleCount, m_slowFrameCount, m_sumFrameTime) = (0, 0, 0, 0);
    }

    string WriteReport()
    {
        double average = m_sumFrameTime / m_sampleCount;
        var text = m_stringBuilder.Clear().Append($"Performance Report ({m_sampleCount} samples):\n");
        text.Append($"Memory usage: {PerformanceService.Instance.MemoryUsage}\n");
        text.Append($"Low memory: {(PerformanceService.Instance.LowMemoryReported ? "Yes" : "No")}\n");

        text.Append("Avg Frame Time: ").AppendFast(average, 2).Append(" ms\n");
        text.Append("FPS: ").AppendFast(1000 / average, 2).Append('\n');
        text.Append($"Slow Frames: {m_slowFrameCount} (").AppendFast(100.0 * m_slowFrameCount / m_sampleCount, 2).Append("%)\n");
        UnmanagedMemory.GetSummary(text.Append("Unmanaged:\n"));
        Pool.GetSummary(text.Append("Pools:\n"));
        PrefabPool.GetSummary(text.Append("PrefabPool:\n"));
        Promise.GetSummary(text.Append("Promises:\n"));
        return text.ToString();
    }
}
