using System.Numerics;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>The floor under the tables, where everything ends that falls.</summary>
public sealed class Ground : Component
{
    static readonly ShaderProperty s_shadowColorId = GroundMaterial.ShadowColorValue;

    [Authored] SceneObject? m_ballHitEffect;

    MeshRenderer? m_renderer;

    /// <summary>The owner of the current override of the floor's shadow colour.</summary>
    EngineObject? m_shadowColorOwner;

    Color m_shadowColor;

    /// <summary>The floor of the open arena; null on open water.</summary>
    public static Ground? Current { get; private set; }

    /// <summary>The floor's world height.</summary>
    public float Height => Owner.Position.Y;

    public MeshRenderer? Renderer => m_renderer != null ? m_renderer : m_renderer = Get<MeshRenderer>();

    public Color ShadowColor
    {
        get
        {
            if (m_shadowColorOwner != null) return m_shadowColor;
            var material = Renderer != null ? Renderer.Material : null;
            return material != null && material.Values.Has(s_shadowColorId)
                ? material.Values.GetColor(s_shadowColorId)
                : Color.Black;
        }
    }

    public override void OnEnable() => Current = this;

    public override void OnDisable()
    {
        if (ReferenceEquals(Current, this)) Current = null;
    }

    public override void OnContactBegin(in Contact contact)
    {
        if (contact.Other.Owner.Tag != "Ball") return;
        var point = contact.Points[0].Position;
        if (SandGround.Active != null) SandGround.Active.OnBallHit(point, contact.RelativeVelocity.Length());
        else Vfx.SpawnTransient(m_ballHitEffect, point, Angles.LookRotation(Vector3.UnitY, Vector3.UnitZ));
    }

    /// <summary>Overrides the shadow colour until the owner clears it. The latest request wins.</summary>
    public void SetShadowColor(EngineObject? owner, Color color)
    {
        if (owner == null || Renderer == null) return;
        (m_shadowColorOwner, m_shadowColor) = (owner, color);
        Renderer.Overrides.Set(s_shadowColorId, color);
    }

    public void ClearShadowColor(EngineObject owner)
    {
        if (!ReferenceEquals(owner, m_shadowColorOwner)) return;
        m_shadowColorOwner = null;
        if (Renderer != null) Renderer.Overrides.Remove(s_shadowColorId);
    }
}
