using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine.Animation;
using Engine.Drawing;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>The cannon's models, of which one is shown: a normal one, and one for each booster that changes the shot.</summary>
public sealed class CannonVariants : Component
{
    const int VariantCount = 4;
    const string PiercingRocketName = "Rocket1", PiercingRocketSparkName = "PS_RocketSpark";

    /// <summary>Shorter slides snap.</summary>
    const float LeastSeconds = 0.001f;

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

    /// <summary>Looked up below the piercing cannon if not set.</summary>
    [Authored] SceneObject? m_piercingRocket;

    /// <summary>In the rocket's own space: where the fired one starts.</summary>
    [Authored] Vector3 m_piercingRocketCentre = new(0, 1.7688f, -4.6611f);

    [Authored] SceneObject? m_piercingRocketSpark;
    [Authored] float m_slideDistance = 12;
    [Authored] float m_slideDownDuration = 0.2f;
    [Authored] JTEase m_slideDownEase = JTEase.InBack;
    [Authored] float m_slideUpDuration = 0.3f;
    [Authored] JTEase m_slideUpEase = JTEase.OutBack;

    readonly Vector3[] m_restPositions = new Vector3[VariantCount];
    readonly Vector3[] m_restScales = new Vector3[VariantCount];

    /// <summary>The model on the screen; during a swap it differs from the requested one.</summary>
    CannonVariant m_shown = CannonVariant.Normal;

    CannonVariant m_target = CannonVariant.Normal;
    readonly List<ParticleSystem> m_sparks = [];
    TweenHandle m_slide;
    Routine? m_sequence;

    public static CannonVariants? Instance { get; private set; }

    /// <summary>The most recently requested model.</summary>
    public CannonVariant Current => m_target;

    /// <summary>The model shows its own ammunition, or no cannon is shown.</summary>
    public bool HidesLoadedBall =>
        m_target == CannonVariant.None || m_target == CannonVariant.Piercing && m_piercingRocket != null;

    public Animator? ActiveAnimator => AnimatorOf(m_target);

    public SceneObject? ScaleTargetTransform => ModelOf(m_target);

    public Vector3 ScaleTargetBaseScale => m_target == CannonVariant.None ? Vector3.One : m_restScales[(int)m_target];

    public bool IsTransitioning => m_sequence is { IsDone: false };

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

    public bool TryGetPiercingRocketCentre(out Vector3 worldPos)
    {
        worldPos = m_piercingRocket != null ? m_piercingRocket.ToWorld(m_piercingRocketCentre) : default;
        return m_piercingRocket != null;
    }

    /// <summary>Degrees by which the launcher points above its aim.</summary>
    public void SetPiercingPitchLift(float degrees)
    {
        var aim = m_piercingCannon != null ? m_piercingCannon.GetBelow<RocketLauncherAim>(includeInactive: true) : null;
        if (aim != null) aim.PitchLift = degrees;
    }

    public void SetPiercingRocketVisible(bool visible)
    {
        SetRocketActive(visible);
        SyncSpark();
    }

    void FindRocket()
    {
        if (m_piercingCannon == null) return;
        if (m_piercingRocket == null) m_piercingRocket = m_piercingCannon.FindBelow(PiercingRocketName);
        if (m_piercingRocketSpark == null) m_piercingRocketSpark = m_piercingCannon.FindBelow(PiercingRocketSparkName);
        if (m_piercingRocketSpark != null) m_piercingRocketSpark.GetAllBelow(m_sparks, includeInactive: true);
    }

    void SetRocketActive(bool active)
    {
        if (m_piercingRocket != null && m_piercingRocket.ActiveSelf != active) m_piercingRocket.SetActive(active);
    }

    void SyncSpark()
    {
        if (m_piercingRocketSpark == null) return;
        bool burns = m_piercingRocket != null && m_piercingRocket.ActiveSelf && m_piercingRocketSpark.IsActive;
        foreach (var spark in m_sparks)
        {
            if (!burns) spark.Stop(withChildren: false, clear: true);
            else if (!spark.IsPlaying) spark.Play(withChildren: false);
        }
    }

    /// <summary>One cannon sinks out of view and the next one rises.</summary>
    public void Show(CannonVariant variant)
    {
        if (variant == m_target) return;
        m_target = variant;
        if (!IsActiveAndEnabled)
        {
            Snap(variant);
            return;
        }

        StopSequence();
        m_sequence = StartRoutine(Swap());
    }

    /// <summary>Shows a model at once, without the swap animation.</summary>
    public void Snap(CannonVariant variant)
    {
        StopSequence();
        m_shown = m_target = variant;
        SetRocketActive(true);
        for (int i = 0; i < VariantCount; i++)
        {
            if (!TryGetModel(i, out var model)) continue;
            PutAtRest(i, model);
            model.SetActive(i == (int)variant);
        }

        SyncSpark();
    }

    public void KillSlide() => m_slide.Kill();

    void StopSequence()
    {
        m_sequence?.Stop();
        m_sequence = null;
        KillSlide();
    }

    IEnumerator Swap()
    {
        if (TryGetModel((int)m_shown, out var old) && old.ActiveSelf)
        {
            if (m_shown == m_target)
            {
                // Requested again while it was sinking.
                yield return Slide(old, m_restPositions[(int)m_shown], m_slideUpDuration, m_slideUpEase);
                yield break;
            }

            var below = Below((int)m_shown);
            float seconds = m_slideDownDuration * WayLeft(old, below);
            if (seconds > LeastSeconds) yield return Slide(old, below, seconds, m_slideDownEase);
            old.SetActive(false);
            PutAtRest((int)m_shown, old);
        }

        m_shown = m_target;
        if (!TryGetModel((int)m_shown, out var next)) yield break;
        next.LocalPosition = Below((int)m_shown);
        if (m_shown == CannonVariant.Piercing) SetRocketActive(true);
        next.SetActive(true);
        SyncSpark();
        yield return Slide(next, m_restPositions[(int)m_shown], m_slideUpDuration, m_slideUpEase);
    }

    Wait Slide(SceneObject model, Vector3 goal, float seconds, JTEase ease)
    {
        KillSlide();
        m_slide = model.JTLocalMove(goal, seconds, ease);
        return Wait.Seconds(seconds);
    }

    Vector3 Below(int index) => m_restPositions[index] - Vector3.UnitY * m_slideDistance;

    float WayLeft(SceneObject model, Vector3 goal) =>
        m_slideDistance > 0 ? Math.Clamp((model.LocalPosition.Y - goal.Y) / m_slideDistance, 0, 1) : 1;

    void PutAtRest(int index, SceneObject model)
    {
        model.LocalPosition = m_restPositions[index];
        model.LocalScale = m_restScales[index];
    }
}

/// <summary>The cannon's models.</summary>
public enum CannonVariant
{
    Normal = 0,
    Big = 1,

    /// <summary>For free shots.</summary>
    Infinity = 2,

    /// <summary>Launches a rocket.</summary>
    Piercing = 3,

    None = 4,
}
