using Engine.Loop;

namespace Core.Gameplay;

/// <summary>Sets how many frames a second the game aims at.</summary>
public sealed class FPSSetter : Component
{
    [Authored] int m_targetFrameRate = 60;

    public override void OnCreate() => Time.TargetFrameRate = m_targetFrameRate;
}
