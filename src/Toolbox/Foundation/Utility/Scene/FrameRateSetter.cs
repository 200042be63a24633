namespace Foundation;

/// <summary>Enforces a frame rate, overriding other settings.</summary>
public sealed class FrameRateSetter : Component
{
    [Authored] int m_frameRate = 120;

    public override void OnUpdate() => ApplicationUtility.TargetFrameRate = m_frameRate;
}
