namespace Engine.Drawing;

/// <summary>What a system does while no camera sees it.</summary>
public enum ParticleCulling
{
    AlwaysSimulate,

    /// <summary>Stands still if it loops; a single shot goes on.</summary>
    Automatic,

    Pause,

    /// <summary>Stands still, and makes up for the time once it is seen again.</summary>
    PauseAndCatchUp,
}
