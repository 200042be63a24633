using System.Numerics;
using Engine.UI;

namespace Core.UI;

/// <summary>Flights and fades. They leave the tile where they end; the caller hides it or returns it to its pool.</summary>
public sealed partial class UIRewardItem
{
    const float ShortestFlight = 0.01f;

    [Authored] EaseSelector m_scaleEase = JTEase.OutBack;
    [Authored] float m_moveDuration = 1;
    [Authored] EaseSelector m_moveEase = JTEase.Linear;
    [Authored] JTEase m_fadeEase = JTEase.OutQuad;
    [Authored] float m_flyArcHeight = 250;
    [Authored] float m_flyCurve;
    [Authored] float m_flyScaleDownFactor = 0.4f;

    TweenHandle m_scaleTweenHandle, m_moveTweenHandle, m_fadeTweenHandle, m_countFadeHandle, m_cornerFadeHandle;

    /// <summary>The shape of a flight without a config.</summary>
    public record struct FlyToTargetParams(float ArcHeight, float Curve, float ScaleDownFactor);

    /// <summary>A configured flight as plain data, so that its tween needs no closure.</summary>
    readonly record struct AxisFlight(Vector3 Start, Vector3 End, Vector2 Bow, JTEase EaseX, JTEase EaseY)
    {
        public Vector3 At(float progress)
        {
            float x = JTNativeEaseFunctions.Evaluate(EaseX, progress), y = JTNativeEaseFunctions.Evaluate(EaseY, progress);
            return Start + (End - Start) * new Vector3(x, y, x) + new Vector3(Bow * new Vector2(Parabola(x), Parabola(y)), 0);
        }

        static float Parabola(float t) => t is > 0 and < 1 ? 4 * t * (1 - t) : 0;
    }

    public FlyToTargetParams FlyToTargetParameters
    {
        get => new(m_flyArcHeight, m_flyCurve, m_flyScaleDownFactor);
        set => (m_flyArcHeight, m_flyCurve, m_flyScaleDownFactor) = value;
    }

    public Promise FadeAsync(float alpha, float duration)
    {
        if (m_alphaGroup == null) return Promise.Resolved();
        m_fadeTweenHandle = m_alphaGroup.JTAlpha(alpha, duration, m_fadeEase);
        return Promise.Wait(duration);
    }

    /// <summary>Flies along an arc. Duration, scale factor and ease are the tile's own unless given.</summary>
    public Promise FlyToAsync(
        SceneObject? target, float duration = -1, bool fade = false, float scaleFactor = -1, EaseSelector? moveEaseOverride = null)
    {
        if (target == null) return Promise.Resolved();
        if (duration <= 0) duration = m_moveDuration;
        Vector3 start = Owner.LocalPosition, end = CanvasSpace.PositionIn(Owner.Parent, target);
        float detour = start.X >= end.X ? m_flyCurve : -m_flyCurve;
        var path = PathGenerator.GenerateTweenPath(start, start + new Vector3(0, m_flyArcHeight, 0), end, detour);

        TakeOff(duration, scaleFactor < 0 ? m_flyScaleDownFactor : scaleFactor, fade);
        m_moveTweenHandle = Owner.JTLocalPath(path, duration, moveEaseOverride ?? m_moveEase);
        return m_moveTweenHandle.ToPromise();
    }

    public Promise FlyToAsync(SceneObject? target, RewardFlyConfig? config, bool fade = false)
    {
        if (config == null || target == null) return FlyToAsync(target, fade: fade);
        Vector3 start = Owner.LocalPosition, end = CanvasSpace.PositionIn(Owner.Parent, target);
        config = config.ForFlight(start, end);
        var bow = new Vector2(config.MirrorBySide && start.X < end.X ? -config.MaxX : config.MaxX, config.MaxY);
        float duration = MathF.Max(config.Duration, ShortestFlight);

        StopMotion();
        TakeOff(duration, config.ScaleDownFactor, fade);
        if (config.FadeLabel)
        {
            StopLabelFades();
            m_countFadeHandle = FadeLabel(m_countText, config);
            m_cornerFadeHandle = FadeLabel(m_cornerCountText, config);
        }

        var context = new ContextParams(Owner);
        context.SetRawData(new AxisFlight(start, end, bow, config.ResolvedMoveEaseX, config.ResolvedMoveEaseY));
        m_moveTweenHandle = TweenUtility.AnimateValue(Vector4.Zero, Vector4.One, duration, JTEase.Linear, context,
                static (in c, in _, _, now) => ((SceneObject)c.Context1!).LocalPosition = c.GetRawData<AxisFlight>().At(now.X))
            .BindLifetime(Owner);
        return m_moveTweenHandle.ToPromise();
    }

    /// <summary>Pops up, drifts and fades in place.</summary>
    public Promise PlayRewardAnimationAsync(RewardItemAnimationConfig? config, bool sortAtRoot = false)
    {
        if (config == null) return Promise.Resolved();
        Owner.LocalScale = config.StartScale;
        SetAlpha(config.StartAlpha);
        var sprite = config.OverrideIconSprite ? config.IconSprite : null;
        if (config.IconScale == Vector3.One && config.IconOffset == Vector2.Zero && sprite == null) RestoreIcon();
        else OverrideIcon(config.IconScale, config.IconOffset, sprite);

        StopMotion();
        m_scaleTweenHandle = Owner.JTScale(config.EndScale, config.ScaleDuration, config.ScaleEase)
            .SetDelay(config.ScaleStartDelay);
        m_moveTweenHandle = Owner.JTLocalMoveBy(config.MoveBy, config.MoveDuration, config.MoveEase)
            .SetDelay(config.MoveStartDelay);
        if (m_alphaGroup != null)
        {
            m_fadeTweenHandle = m_alphaGroup.JTAlpha(config.EndAlpha, config.FadeDuration, config.FadeEase)
                .SetDelay(config.FadeStartDelay);
        }

        SetSortAtRoot(sortAtRoot);
        return Promise.WhenAll(m_scaleTweenHandle.ToPromise(), m_moveTweenHandle.ToPromise(), m_fadeTweenHandle.ToPromise());
    }

    static TweenHandle FadeLabel(Text? label, RewardFlyConfig config) => label != null && label.Owner.IsActive
        ? label.JTAlpha(0, config.LabelFadeDuration, config.LabelFadeEase).SetDelay(config.LabelFadeDelay)
        : default;

    void TakeOff(float duration, float scaleFactor, bool fade)
    {
        if (m_shineParticle != null) m_shineParticle.SetActive(false);
        m_scaleTweenHandle = Owner.JTScale(Owner.LocalScale * scaleFactor, duration, m_scaleEase);
        if (fade && m_alphaGroup != null) m_fadeTweenHandle = m_alphaGroup.JTAlpha(0, duration, m_fadeEase);
    }

    void StopMotion()
    {
        m_scaleTweenHandle.Kill();
        m_moveTweenHandle.Kill();
        m_fadeTweenHandle.Kill();
    }

    void StopLabelFades()
    {
        m_countFadeHandle.Kill();
        m_cornerFadeHandle.Kill();
    }
}
