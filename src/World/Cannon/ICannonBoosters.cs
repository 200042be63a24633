using System.Numerics;

namespace Core.Gameplay;

/// <summary>What the cannon has to know of the boosters: one may fire in place of the next ball, or take the cannon's place.</summary>
public interface ICannonBoosters
{
    /// <summary>A show plays in place of a shot.</summary>
    bool SequenceRunning { get; }

    /// <summary>A show waits for its button.</summary>
    bool SequenceArmed { get; }

    /// <summary>The muzzle flashes at the next shot.</summary>
    bool SpawnsCannonFireVfx { get; }

    /// <summary>What is armed flies straight instead of in an arc.</summary>
    bool TryGetStraightAim(BallController cannon, Vector3 target, out Vector3 direction);

    /// <summary>Called by the cannon in the middle of a shot.</summary>
    /// <returns>False if the cannon has to launch its own ball.</returns>
    bool TryFireArmed(BallController cannon, Vector3 target);

    void Disarm();
}
