using System.Numerics;
using Core.Gameplay;
using Core.Shop.Data;

namespace Core.Boosters;

/// <summary>Something that helps in a level. There is none yet.</summary>
public abstract class Booster : DataAsset
{
    [Authored] public string Id { get; set; } = "";

    [Authored] public GameResourceType ResourceType { get; set; }

    /// <summary>Chosen before a level and not in it.</summary>
    public virtual bool IsPreLevel => false;

    /// <summary>Plays over several seconds in place of a shot.</summary>
    public virtual bool IsSequence => false;

    /// <summary>The muzzle flashes when the booster fires.</summary>
    public virtual bool SpawnsCannonFireVfx => true;

    /// <summary>The booster flies straight instead of in an arc.</summary>
    public virtual bool TryGetStraightAim(BallController cannon, Vector3 target, out Vector3 direction)
    {
        direction = default;
        return false;
    }
}
