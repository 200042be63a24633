using System.Numerics;
using Engine.Drawing;

namespace Core.Gameplay;

public sealed partial class GroundPatches
{
    /// <summary>One painted piece of ground.</summary>
    internal sealed class Patch(SceneObject transform, Sprite sprite, MeshRenderer renderer, MeshRenderer? depthRenderer)
    {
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

        /// <summary>The table stands on legs, not on a pole.</summary>
        public bool IsFrame { get; set; }

        public float PoleHalfWidth { get; set; }

        public float FootY { get; set; }

        /// <summary>A painted shadow that is part of the pole's model.</summary>
        public MeshRenderer? Blob { get; set; }

        public void Destroy()
        {
            if (Transform != null) Transform.Destroy();
        }
    }
}
