namespace Foundation.Curves;

public enum LoopMode
{
    Once = 0,
    LoopContinuous = 1,

    /// <summary>There and back again.</summary>
    PingPong = 2,
}
