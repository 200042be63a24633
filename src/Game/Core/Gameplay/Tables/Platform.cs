using System.Numerics;

namespace Core.Gameplay;

/// <summary>What toys stand on.</summary>
public partial class Platform : Entity
{
    /// <summary>The place by which a toy's rest on a moving platform is judged.</summary>
    public Vector3 FramePosition => Owner.Position;

    public Quaternion FrameRotation => Owner.Rotation;
}
