namespace Engine.Drawing;

public enum DepthMode
{
    /// <summary>Drawn over everything.</summary>
    Off,

    /// <summary>Hidden by what stands in front, hides nothing itself.</summary>
    Test,

    TestAndWrite,
}
