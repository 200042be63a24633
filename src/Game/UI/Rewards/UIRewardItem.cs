using System.Numerics;
using Core.Economy;
using Core.Shop.Data;
using Core.Texts;
using Engine.Drawing;
using Engine.UI;

namespace Core.UI;

/// <summary>The reward tile of the whole game: the icon of a resource with its amount. Every reference is optional.</summary>
public sealed class UIRewardItem : Component
{
    const string Forever = "<size=200%>∞</size>";
    const float ShortestFlight = 0.01f;

    [Authored] SceneObject? m_scaleRoot;
    [Authored] Image? m_iconImage;
    [Authored] Image? m_tickImage;
    [Authored] Text? m_countText;
    [Authored] Text? m_cornerCountText;
    [Authored] CanvasGroup? m_alphaGroup;
    [Authored] SceneObject? m_shineParticle;
    [Authored] SortingGroup? m_sortingGroup;
    [Authored] float m_tickScale = 1;
    [Authored] float m_tickScaleDuration = 0.125f;
    [Authored] JTEase m_tickScaleEase = JTEase.OutBack;
    [Authored] EaseSelector m_scaleEase = JTEase.OutBack;
    [Authored] float m_moveDuration = 1;
    [Authored] EaseSelector m_moveEase = JTEase.Linear;
    [Authored] JTEase m_fadeEase = JTEase.OutQuad;
    [Authored] float m_flyArcHeight = 250;
    [Authored] float m_flyCurve;
    [Authored] float m_flyScaleDownFactor = 0.4f;

    /// <summary>The tile's original styles, saved while they are overridden.</summary>
    (TextStyle? Center, TextStyle? Corner)? m_ownCountStyles;

    (Vector3 Scale, Vector2 Offset, Sprite? Sprite)? m_ownIcon;
    TweenHandle m_scaleTweenHandle, m_moveTweenHandle, m_fadeTweenHandle, m_countFadeHandle, m_cornerFadeHandle;

    public float IconRectHeight => m_iconImage != null ? m_iconImage.Rect.Height : 0;

    public float IconWorldHeight => m_iconImage != null ? IconRectHeight * m_iconImage.Owner.LossyScale.Y : 0;

    public Vector3 IconWorldCenter => m_iconImage != null ? m_iconImage.Rect.WorldCenter : Owner.Position;

    public FlyToTargetParams FlyToTargetParameters
    {
        get => new(m_flyArcHeight, m_flyCurve, m_flyScaleDownFactor);
        set => (m_flyArcHeight, m_flyCurve, m_flyScaleDownFactor) = value;
    }

    public override void OnDisable()
    {
        SetSortAtRoot(false);
        StopMotion();
        StopLabelFades();
        RestoreIcon();
    }

    /// <summary>An amount as players read it: "2 500" coins, "x3" boosters, "1h 30m" of lives.</summary>
    public static string FormatCount(GameResourceType type, long amount, bool usePlusIcon = false) => type switch
    {
        GameResourceType.Coin or GameResourceType.Lightning => NumberFormat.Grouped(amount),
        GameResourceType.NoAds => Forever,
        GameResourceType.TimedNoAds => DurationFormat.AdRemoval(amount),
        _ when type == GameResourceType.InfiniteLives || PreLevelUnlimitedApplier.IsWindow(type) =>
            DurationFormat.HoursMinutes(amount),
        _ => (usePlusIcon ? "+" : "x") + NumberFormat.Grouped(amount),
    };

    public void SetData(
        Reward reward, bool showCount = true, bool usePlusIcon = false, bool showParticle = false,
        IconVariant variant = IconVariant.Normal, CountLabelPlacement countPlacement = CountLabelPlacement.ByType) =>
        SetData(reward.Type, reward.Amount, showCount, usePlusIcon, showParticle, variant, countPlacement);

    /// <summary>Resets everything except the tile's position and scale, and shows the reward.</summary>
    public void SetData(
        GameResourceType type, long amount, bool showCount = true, bool usePlusIcon = false, bool showParticle = false,
        IconVariant variant = IconVariant.Normal, CountLabelPlacement countPlacement = CountLabelPlacement.ByType)
    {
        StopLabelFades();
        SetCountMaterial(null);
        RestoreIcon();
        ShowIcon(EconomyService.Instance.GetIcon(type, variant), showParticle);

        string? count = showCount && (type == GameResourceType.NoAds || amount > 0) ? FormatCount(type, amount, usePlusIcon) : null;
        bool inCenter =
            countPlacement == CountLabelPlacement.ByType ? IsCentered(type) : countPlacement == CountLabelPlacement.Center;
        ShowCount(m_countText, inCenter ? count : null);
        ShowCount(m_cornerCountText, inCenter ? null : count);
    }

    /// <summary>Shows any picture, without an amount.</summary>
    public void SetIcon(Sprite? icon, bool showParticle = false)
    {
        ShowIcon(icon, showParticle);
        ShowCount(m_countText, null);
        ShowCount(m_cornerCountText, null);
    }

    /// <summary>Overrides the style of both amounts until the next <c>SetData</c>; null restores their own.</summary>
    public void SetCountMaterial(TextStyle? material)
    {
        if (material != null)
        {
            m_ownCountStyles ??= (StyleOf(m_countText), StyleOf(m_cornerCountText));
            SetCountStyles(material, material);
        }
        else if (m_ownCountStyles is var (center, corner))
        {
            SetCountStyles(center, corner);
            m_ownCountStyles = null;
        }
    }

    public void SetAlpha(float alpha)
    {
        if (m_alphaGroup != null) m_alphaGroup.Alpha = alpha;
    }

    public void HideOnLand() => SetAlpha(0);

    public void SetTick(bool value, bool animate = true)
    {
        if (m_tickImage == null) return;
        m_tickImage.Owner.SetActive(value);
        if (!value || !animate) return;
        m_tickImage.Owner.LocalScale = Vector3.Zero;
        m_tickImage.Owner.JTScale(new Vector3(m_tickScale), m_tickScaleDuration, m_tickScaleEase);
    }

    public void SetSortAtRoot(bool value)
    {
        if (m_sortingGroup != null) m_sortingGroup.AtRoot = value;
    }

    static bool IsCentered(GameResourceType type) =>
        type is GameResourceType.Coin or GameResourceType.Lightning or GameResourceType.NoAds || RewardTypes.IsTimed(type);

    static TextStyle? StyleOf(Text? label) => label != null ? label.Style : null;

    static void ShowCount(Text? label, string? count)
    {
        if (label == null) return;
        label.SetAlpha(1);
        label.Owner.SetActive(count != null);
        if (count != null) label.Value = count;
    }

    void SetCountStyles(TextStyle? center, TextStyle? corner)
    {
        if (m_countText != null && center != null) m_countText.Style = center;
        if (m_cornerCountText != null && corner != null) m_cornerCountText.Style = corner;
    }

    void ShowIcon(Sprite? sprite, bool showParticle)
    {
        SetAlpha(1);
        SetTick(false, animate: false);
        if (m_shineParticle != null) m_shineParticle.SetActive(showParticle);
        if (m_scaleRoot != null) m_scaleRoot.LocalScale = Vector3.One;
        if (m_iconImage == null) return;
        if (sprite != null) m_iconImage.Sprite = sprite;
        m_iconImage.Owner.SetActive(true);
    }

    void OverrideIcon(Vector3 scale, Vector2 offset, Sprite? sprite)
    {
        if (m_iconImage == null) return;
        m_ownIcon ??= (m_iconImage.Owner.LocalScale, m_iconImage.Rect.AnchoredPosition, m_iconImage.Sprite);
        PlaceIcon(scale, offset, sprite);
    }

    void RestoreIcon()
    {
        if (m_ownIcon is var (scale, offset, sprite)) PlaceIcon(scale, offset, sprite);
        m_ownIcon = null;
    }

    void PlaceIcon(Vector3 scale, Vector2 offset, Sprite? sprite)
    {
        if (m_iconImage == null) return;
        m_iconImage.Owner.LocalScale = scale;
        m_iconImage.Rect.AnchoredPosition = offset;
        if (sprite != null) m_iconImage.Sprite = sprite;
    }

    public Promise FadeAsync(float alpha, float duration)
    {
        if (m_alphaGroup == null) return Promise.Resolved();
        m_fadeTweenHandle = m_alphaGroup.JTAlpha(alpha, duration, m_fadeEase);
        return Promise.Wait(duration);
    }

    /// <summary>
    /// Flies along an arc, and stays where it ends. Duration, scale factor and ease are the tile's own unless given.
    /// </summary>
    public Promise FlyToAsync(
        SceneObject? target, float duration = -1, bool fade = false, float scaleFactor = -1, EaseSelector? moveEaseOverride = null)
    {
        if (target == null) return Promise.Resolved();
        if (duration <= 0) duration = m_moveDuration;
        Vector3 start = Owner.LocalPosition, end = CanvasSpace.PositionIn(Owner.Parent, target);
        float detour = start.X >= end.X ? m_flyCurve : -m_flyCurve;
        var path = PathGenerator.GenerateTweenPath(start, start + new Vector3(0, m_flyArcHeight, 0), end, detour);

        TakeOff(duration, scaleFactor < 0 ? m_flyScaleDownFactor : scaleFactor, fade);
        m_moveTweenHandle = Owner.FlyAlong(path, target, duration, moveEaseOverride ?? m_moveEase);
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

        var path = PathGenerator.GenerateAxisPath(start, end, bow, config.ResolvedMoveEaseX, config.ResolvedMoveEaseY);
        m_moveTweenHandle = Owner.FlyAlong(path, target, duration, JTEase.Linear);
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
        if (m_shineParticle != null)
        {
            PastLook.Keep(m_shineParticle);
            m_shineParticle.SetActive(false);
        }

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

    /// <summary>The shape of a flight without a config.</summary>
    public record struct FlyToTargetParams(float ArcHeight, float Curve, float ScaleDownFactor);
}
