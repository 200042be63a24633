using Engine.UI;
using Foundation.Timing;

namespace Foundation;

/// <summary>Writes the frame rate into the text beside it, twice a second.</summary>
public sealed class FPSDisplay : Component
{
    const float Period = 0.5f;

    TimedAction m_timer = null!;

    public override void OnCreate()
    {
        var text = Get<Text>()!;
        m_timer = new TimedAction(() => text.Value = $"FPS: {(int)(1 / TimeUtility.SmoothDeltaTime)}", Period, Period);
    }

    public override void OnUpdate() => m_timer.Update(TimeUtility.ClampedDeltaTime);
}
