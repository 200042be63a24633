using Engine.Drawing;
using Engine.Dynamics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Swallows a ball, and is gone with it. Everything else flies through.</summary>
public sealed class Wormhole : Obstacle
{
    static readonly ShaderProperty s_offset = new("_Offset");

    /// <summary>Each starts its swirl at a different phase.</summary>
    [Authored] readonly List<MeshRenderer> m_portalRenderers = [];

    public override ObstacleType Type => ObstacleType.Wormhole;

    public bool IsOpen => !Completed && !IsFrozenForStageSlide;

    public override void OnStart()
    {
        base.OnStart();
        float offset = Rng.Shared.Range(0f, 30f);
        foreach (var renderer in m_portalRenderers) renderer.Overrides.Set(s_offset, offset);
    }

    public override void OnTriggerEnter(Collider other)
    {
        if (other.Owner.Tag != "Ball" || !IsOpen) return;
        float speed = other.Body != null ? other.Body.Velocity.Length() : 0;
        if (other.Body != null) other.Body.Owner.Destroy();
        Close(speed);
    }

    /// <summary>It has swallowed something that fast.</summary>
    public void Close(float speed)
    {
        PlayHit(speed);
        ShowExplosion(-1);
        Remove();
    }
}
