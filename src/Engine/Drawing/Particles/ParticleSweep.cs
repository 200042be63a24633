namespace Engine.Drawing;

/// <summary>How births are spread over an arc, a line or the parts of a mesh.</summary>
public enum ParticleSweep
{
    Random,

    /// <summary>From the start to the end, then again from the start.</summary>
    Round,

    BackAndForth,

    /// <summary>Those of one moment at equal distances.</summary>
    Even,
}
