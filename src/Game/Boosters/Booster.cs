using System.Numerics;
using Core.Gameplay;
using Core.Shop.Data;
using Core.Texts;
using Engine.Drawing;

namespace Core.Boosters;

/// <summary>
/// A booster's definition: how it is shown and paid, and the hooks through which <see cref="BoosterManager"/> drives it. The
/// asset is shared and keeps no state of an attempt.
/// </summary>
public abstract class Booster : DataAsset
{
    public const string NameKeySuffix = ".name";

    internal const string AdCooldownKeyPrefix = "booster_ad_cd_";

    [Authored] string m_id = "";
    [Authored] Sprite? m_icon;
    [Authored] int m_defaultOwned;
    [Authored] string m_nameKey = "";

    public string Id => m_id.Length > 0 ? m_id : Name;

    public Sprite? Icon => m_icon;

    public int DefaultOwned => m_defaultOwned;

    /// <summary>The resource that counts its uses.</summary>
    [Authored] public GameResourceType ResourceType { get; set; }

    /// <summary>The first level that offers it; there, one use in each attempt is free.</summary>
    [Authored] public int UnlockLevel { get; set; }

    public string DisplayName => m_nameKey.Length > 0 ? Loc.Get(m_nameKey) : Id;

    /// <summary>The key of the text that offers one more for a video.</summary>
    public string? PlusOneKey =>
        m_nameKey.EndsWith(NameKeySuffix, StringComparison.Ordinal) ? m_nameKey[..^NameKeySuffix.Length] + ".plus_one" : null;

    /// <summary>The setting that holds the Unix time, in milliseconds, from which a video may refill it again.</summary>
    public string AdCooldownKey => AdCooldownKeyPrefix + Id;

    public long AdCooldownRemainingMs => Math.Max(0, Config.Get(AdCooldownKey, 0L) - TimeUtility.UnixMilliseconds);

    /// <summary>Begins with the next shot and lasts for a while.</summary>
    public virtual bool IsInstant => false;

    /// <summary>Chosen before a level and not in it.</summary>
    public virtual bool IsPreLevel => false;

    /// <summary>Plays over several seconds in place of a shot.</summary>
    public virtual bool IsSequence => false;

    /// <summary>The muzzle flashes when the booster fires.</summary>
    public virtual bool SpawnsCannonFireVfx => true;

    public bool IsLockedAt(int playerLevel) => playerLevel < UnlockLevel;

    /// <summary>Prepares shared resources while a level loads.</summary>
    public virtual void Prewarm() { }

    /// <summary>Spawns a copy of each of its visuals on the warm-up stage.</summary>
    public virtual void WarmUp(BoosterWarmupStage stage) { }

    /// <summary>The booster flies straight instead of in an arc.</summary>
    public virtual bool TryGetStraightAim(BallController cannon, Vector3 target, out Vector3 direction)
    {
        direction = default;
        return false;
    }

    public virtual Promise RunAtLevelStartAsync(BallController? cannon) => Promise.Resolved();

    public virtual Promise RunSequenceAsync(BallController? cannon) => Promise.Resolved();

    /// <summary>Asked before the use is paid.</summary>
    /// <param name="warningText">Tells the player why not.</param>
    public virtual bool CanRunSequence(out string? warningText)
    {
        warningText = null;
        return true;
    }

    /// <summary>Called when the booster is armed.</summary>
    public virtual void OnActivate(BallController cannon) { }

    /// <summary>Called when the booster is cancelled.</summary>
    public virtual void OnDeactivate(BallController cannon) { }

    /// <summary>The time of an instant booster has run out.</summary>
    public virtual void OnEffectEnded(BallController cannon) { }

    public virtual void OnFired(BallController cannon) => OnDeactivate(cannon);

    /// <summary>Shoots in place of the loaded ball.</summary>
    public virtual void Fire(BallController cannon, Vector3 target) { }
}
