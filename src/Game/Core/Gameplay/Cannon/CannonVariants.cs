using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine.Animation;
using Engine.Drawing;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>The cannon's models, of which one is shown: a normal one, and one for each booster that changes the shot.</summary>
public sealed partial class CannonVariants : Component
{
    const int VariantCount = 4;
    const string PiercingRocketName = "Rocket1", PiercingRocketSparkName = "PS_RocketSpark";

    [Authored] SceneObject? m_normalCannon;
    [Authored] SceneObject? m_bigCannon;
    [Authored] SceneObject? m_infinityCannon;
    [Authored] SceneObject? m_piercingCannon;
    [Authored] Animator? m_normalAnimator;
    [Authored] Animator? m_bigAnimator;
    [Authored] Animator? m_infinityAnimator;
    [Authored] Animator? m_piercingAnimator;

    /// <summary>What lies under the cannon.</summary>
    [Authored] SpriteRenderer? m_floor;

    [Authored] Sprite? m_normalFloor;
    [Authored] Sprite? m_hardFloor;
    [Authored] Sprite? m_superHardFloor;

    readonly Vector3[] m_restPositions = new Vector3[VariantCount];
    readonly Vector3[] m_restScales = new Vector3[VariantCount];

    /// <summary>The model on the screen; during a swap it differs from the requested one.</summary>
    CannonVariant m_shown = CannonVariant.Normal;

    CannonVariant m_target = CannonVariant.Normal;

    static CannonVariants() => FreshStart.Add(static () => Instance = null);

    public static CannonVariants? Instance { get; private set; }

    /// <summary>The most recently requested model.</summary>
    public CannonVariant Current => m_target;

    /// <summary>The model shows its own ammunition, or no cannon is shown.</summary>
    public bool HidesLoadedBall =>
        m_target == CannonVariant.None || m_target == CannonVariant.Piercing && m_piercingRocket != null;

    public Animator? ActiveAnimator => AnimatorOf(m_target);

    public SceneObject? ScaleTargetTransform => ModelOf(m_target);

    public Vector3 ScaleTargetBaseScale => m_target == CannonVariant.None ? Vector3.One : m_restScales[(int)m_target];

    public override void OnCreate()
    {
        Instance = this;
        FindRocket();
        for (int i = 0; i < VariantCount; i++)
        {
            if (!TryGetModel(i, out var model)) continue;
            m_restPositions[i] = model.LocalPosition;
            m_restScales[i] = model.LocalScale;
        }

        Snap(CannonVariant.Normal);
    }

    public override void OnEnable() => Snap(m_target);

    public override void OnDisable() => m_sequence = null;

    public override void OnDestroy()
    {
        StopSequence();
        if (ReferenceEquals(Instance, this)) Instance = null;
    }

    public Animator? AnimatorOf(CannonVariant variant) => variant switch
    {
        CannonVariant.Piercing => m_piercingAnimator,
        CannonVariant.Infinity => m_infinityAnimator,
        CannonVariant.Big => m_bigAnimator,
        _ => m_normalAnimator,
    };

    public SceneObject? ModelOf(CannonVariant variant) => variant switch
    {
        CannonVariant.Normal => m_normalCannon,
        CannonVariant.Big => m_bigCannon,
        CannonVariant.Infinity => m_infinityCannon,
        CannonVariant.Piercing => m_piercingCannon,
        _ => null,
    };

    /// <summary>Lets the shown model follow the aim now instead of at the end of the frame.</summary>
    public void PoseModel()
    {
        var model = ModelOf(m_shown);
        if (model != null && model.TryGet<RocketLauncherAim>(out var aim)) aim.Pose();
    }

    /// <summary>Shows all models at once, for as long as the boosters prepare themselves behind the loading screen.</summary>
    /// <returns>How many were hidden before.</returns>
    public int BeginWarmUp()
    {
        int count = 0;
        for (int i = 0; i < VariantCount; i++)
        {
            if (!TryGetModel(i, out var model) || model.ActiveSelf) continue;
            model.SetActive(true);
            count++;
        }

        SetPiercingRocketVisible(true);
        return count;
    }

    public void EndWarmUp() => Snap(m_target);

    /// <summary>Lays the floor of the level's difficulty under the cannon.</summary>
    public void ApplyFloor(LevelDifficulty difficulty)
    {
        if (m_floor == null) return;
        var own = difficulty switch
        {
            LevelDifficulty.SuperHard => m_superHardFloor,
            LevelDifficulty.Hard => m_hardFloor,
            _ => null,
        };
        var sprite = own != null ? own : m_normalFloor;
        if (sprite != null && m_floor.Sprite != sprite) m_floor.Sprite = sprite;
    }

    bool TryGetModel(int index, [NotNullWhen(true)] out SceneObject? model)
    {
        model = ModelOf((CannonVariant)index);
        return model != null;
    }
}
