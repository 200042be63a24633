using System.Numerics;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>A rocket's hold on gravity. While any rocket is among toys, everything else falls slower or not at all.</summary>
sealed class WorldGravity
{
    /// <summary>The number of rockets that currently override gravity.</summary>
    static int s_holders;

    /// <summary>The world's normal gravity, saved while a rocket overrides it.</summary>
    static Vector3 s_trueGravity;

    public bool IsHeld { get; private set; }

    /// <summary>What the rocket itself feels.</summary>
    public Vector3 True => IsHeld ? s_trueGravity : Physics.Gravity;

    public void Hold(float multiplier)
    {
        if (IsHeld) return;
        IsHeld = true;
        if (s_holders++ > 0) return;
        s_trueGravity = Physics.Gravity;
        Physics.Gravity = s_trueGravity * multiplier;
    }

    public void Release()
    {
        if (!IsHeld) return;
        IsHeld = false;
        if (--s_holders == 0) Physics.Gravity = s_trueGravity;
    }
}
