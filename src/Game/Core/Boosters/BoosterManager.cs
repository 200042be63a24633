using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;
using Engine.Loop;
using Engine.Maths;

namespace Core.Boosters;

/// <summary>
/// Knows which booster is armed or running, and pays for each at the moment its effect happens. The first instance outlives the
/// gameplay scene; a later one passes it the new scene's wand and destroys itself.
/// </summary>
public sealed partial class BoosterManager : Component
{
    static BoosterManager? s_instance;

    /// <summary>In the order in which they warm up, and run before a level.</summary>
    [Authored] Booster[] m_catalog = [];

    [Authored] Color m_buttonActiveColor = new(46 / 255f, 204 / 255f, 64 / 255f);
    [Authored] SceneObject? m_fairyDustWand;

    static BoosterManager() => FreshStart.Add(static () =>
    {
        s_instance = null;
        PreLevelChanged = null;
        ClearPreLevelArmed();
    });

    /// <summary>Anything that the buttons show may have changed.</summary>
    public event Action? Changed;

    /// <summary>A booster was cancelled before it did anything.</summary>
    public event Action<Booster>? Cancelled;

    /// <summary>Null until the gameplay scene has been opened once.</summary>
    public static BoosterManager? Instance => s_instance;

    public IReadOnlyList<Booster> Catalog => m_catalog;

    public Color ButtonActiveColor => m_buttonActiveColor;

    public SceneObject? FairyDustWand => m_fairyDustWand;

    static BallController? Cannon => BallController.Instance;

    static int PlayerLevel => LevelController.Instance != null ? LevelController.Instance.Level : 0;

    public override void OnCreate()
    {
        if (s_instance != null)
        {
            s_instance.m_fairyDustWand = m_fairyDustWand;
            Owner.Destroy();
            return;
        }

        s_instance = this;
        Scenes.KeepAcrossLoads(Owner);
        EconomyService.Instance.Changed += OnBalanceChanged;
    }

    public override void OnUpdate()
    {
        ReleaseAbandonedSequence();
        FollowInstant();
    }

    public override void OnDestroy()
    {
        if (!ReferenceEquals(s_instance, this)) return;
        s_instance = null;
        EconomyService.Instance.Changed -= OnBalanceChanged;
    }

    void OnBalanceChanged(GameResourceType type) => Changed?.Invoke();
}
