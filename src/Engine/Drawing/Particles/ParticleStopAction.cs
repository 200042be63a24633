namespace Engine.Drawing;

/// <summary>What becomes of the object when the last particle of a finished effect is gone.</summary>
public enum ParticleStopAction
{
    None,
    Disable,
    Destroy,
}
