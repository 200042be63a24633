using System.Numerics;
using Engine.Loop;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>While any rocket is among toys, everything else falls slower or not at all.</summary>
public sealed partial class Ball
{
    /// <summary>The number of rockets that currently override gravity.</summary>
    static int s_gravityHolders;

    /// <summary>The world's normal gravity, saved while a rocket overrides it.</summary>
    static Vector3 s_trueGravity;

    bool m_holdingGravity;

    static Ball() => FreshStart.Add(static () => s_gravityHolders = 0);

    Vector3 TrueGravity => m_holdingGravity ? s_trueGravity : Physics.Gravity;

    void HoldWorldGravity()
    {
        if (m_holdingGravity) return;
        m_holdingGravity = true;
        if (s_gravityHolders++ > 0) return;
        s_trueGravity = Physics.Gravity;
        Physics.Gravity = s_trueGravity * m_piercing!.GravityMultiplier;
    }

    void ReleaseWorldGravity()
    {
        if (!m_holdingGravity) return;
        m_holdingGravity = false;
        if (--s_gravityHolders == 0) Physics.Gravity = s_trueGravity;
    }
}
