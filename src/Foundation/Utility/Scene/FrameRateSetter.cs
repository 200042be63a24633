using Engine.Objects;

namespace Foundation;

/// <summary>Holds the program to a frame rate, whatever others set.</summary>
public sealed class FrameRateSetter : Component
{
    [Authored] int m_frameRate = 120;

    public override void OnUpdate() => ApplicationUtility.TargetFrameRate = m_frameRate;
}
