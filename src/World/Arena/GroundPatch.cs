using System.Numerics;
using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>One painted piece of ground.</summary>
sealed class GroundPatch(SceneObject transform, Sprite sprite, MeshRenderer renderer, MeshRenderer? depthRenderer)
{
    (Vector3 Foot, Vector3 Eye, Quaternion Turn) m_place;

    public SceneObject Transform { get; } = transform;

    public Sprite Sprite { get; } = sprite;

    public MeshRenderer Renderer { get; } = renderer;

    public MeshRenderer? DepthRenderer { get; } = depthRenderer;

    public Material Material => Renderer.Material!;

    /// <summary>Lets no two patches look quite alike.</summary>
    public Vector2 NoiseSeed { get; init; }

    /// <summary>The scale that was last applied.</summary>
    public Vector2 WorldScale { get; set; } = Vector2.One;

    /// <summary>The pole has been measured, so the properties below are valid.</summary>
    public bool Measured { get; set; }

    /// <summary>The table stands on legs, which have patches of their own.</summary>
    public bool IsFrame { get; set; }

    /// <summary>In the space of the pole.</summary>
    public Vector3 LocalFoot { get; set; }

    /// <summary>Times that of the component.</summary>
    public float Scale { get; set; } = 1;

    public float PoleHalfWidth { get; set; }

    public float FootY { get; set; }

    /// <summary>A painted shadow that is part of the pole's model.</summary>
    public MeshRenderer? Blob { get; set; }

    /// <summary>False if the foot or the camera has moved since the last call.</summary>
    public bool IsPlaced(Vector3 foot, Camera camera)
    {
        var place = (foot, camera.Owner.Position, camera.Owner.Rotation);
        bool isSame = place == m_place;
        m_place = place;
        return isSame;
    }

    public void Destroy()
    {
        if (Transform != null) Transform.Destroy();
    }
}
