namespace Engine.Drawing;

/// <summary>How spawn positions are spread over a <see cref="ParticleSweep"/>.</summary>
public enum ParticleSweepMode
{
    Random,

    /// <summary>From the start to the end, then again from the start.</summary>
    Round,

    BackAndForth,

    /// <summary>The particles of one moment at equal distances.</summary>
    Even,
}
