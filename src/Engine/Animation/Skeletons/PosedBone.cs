using System.Numerics;

namespace Engine.Animation;

/// <summary>A bone's current transform, relative to its rest pose.</summary>
sealed class PosedBone(Bone bone, PosedBone? parent)
{
    /// <summary>Added to the bone's own.</summary>
    public Vector2 Position { get; set; }

    /// <summary>Added to the bone's own.</summary>
    public float Rotation { get; set; }

    /// <summary>Multiplies the bone's own.</summary>
    public Vector2 Scale { get; set; } = Vector2.One;

    /// <summary>The transform from the bone's space to the figure's.</summary>
    public Matrix3x2 Place { get; private set; }

    /// <summary>Call on parents before their children.</summary>
    public void Update()
    {
        Place = Skeleton.Place(bone.Position + Position, bone.Rotation + Rotation, bone.Scale * Scale);
        if (parent != null) Place *= parent.Place;
    }
}
