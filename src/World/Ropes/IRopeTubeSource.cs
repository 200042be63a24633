using System.Numerics;

namespace Core.Gameplay;

/// <summary>Something that hangs like a rope and can be drawn as one smooth tube instead of its single links.</summary>
public interface IRopeTubeSource
{
    /// <summary>0 while there is no rope.</summary>
    int NodeCount { get; }

    /// <summary>Changes whenever the rope is rebuilt; the tube must then be rebuilt too.</summary>
    int RebuildGeneration { get; }

    /// <summary>Nothing moves, so a tube that was drawn once stays right.</summary>
    bool IsResting { get; }

    /// <summary>Fills a list with the points along the rope, in the world.</summary>
    void GetRopeNodesWorld(List<Vector3> into);

    /// <summary>The links are hidden while a tube stands in for them.</summary>
    void SetRodRenderersVisible(bool visible);
}
