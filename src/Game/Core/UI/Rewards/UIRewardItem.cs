/*
 * Draws a reward as an icon with an amount, and returns the tile to its plain look each time it is
 * reused. SetData first undoes earlier overrides, then shows the icon and sends the formatted
 * amount to either the centre or the corner label while hiding the other. Temporary looks of the
 * labels and the icon are backed up in two nullable tuples, filled at the first override and
 * emptied on restore, so null means that nothing is overridden.
 */
using System.Numerics;
using Core.Economy;
using Core.Shop.Data;
using Core.Texts;
using Engine.Drawing;
using Engine.UI;

namespace Core.UI;

/// <summary>The reward tile of the whole game: the icon of a resource with its amount. Every reference is optional.</summary>
public sealed partial class UIRewardItem : Component
{
    /// <summary>
    /// The rich text tag draws the sign at twice the size of the label's font.
    /// </summary>
    const string Forever = "<size=200%>∞</size>";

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

    /// <summary>The tile's original styles, saved while they are overridden.</summary>
    (TextStyle? Center, TextStyle? Corner)? m_ownCountStyles;
    (Vector3 Scale, Vector2 Offset, Sprite? Sprite)? m_ownIcon;

    public float IconRectHeight => m_iconImage != null ? m_iconImage.Rect.Height : 0;

    /// <summary>
    /// The rect's height is in local units, so the scale of all parents is applied: 100 units at a
    /// lossy scale of 0.5 give 50.
    /// </summary>
    public float IconWorldHeight => m_iconImage != null ? IconRectHeight * m_iconImage.Owner.LossyScale.Y : 0;

    public Vector3 IconWorldCenter => m_iconImage != null ? m_iconImage.Rect.WorldCenter : Owner.Position;

    public override void OnDisable()
    {
        // A disabled tile gives up its root sorting, its running motion and its icon override, so
        // that none of them shows when it is enabled again. An overridden count style stays until
        // SetData or a null material ends it.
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
        // This must come before ShowIcon, because restoring also puts the saved sprite back and
        // would otherwise replace the new icon.
        RestoreIcon();
        ShowIcon(EconomyService.Instance.GetIcon(type, variant), showParticle);

        // NoAds prints a fixed sign, so it is shown whatever its amount; other types need an
        // amount above zero. A null count hides both labels.
        string? count = showCount && (type == GameResourceType.NoAds || amount > 0) ? FormatCount(type, amount, usePlusIcon) : null;
        // With ByType, 2500 coins go to the centre label, and a booster that is neither listed in
        // IsCentered nor timed goes to the corner as "x3".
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
            // Only the first override saves the styles. A second one in a row would otherwise save
            // the first override as the label's own style.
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

    /// <summary>
    /// The tile stays active and only turns transparent; the next SetData or SetIcon makes it
    /// opaque again.
    /// </summary>
    public void HideOnLand() => SetAlpha(0);

    public void SetTick(bool value, bool animate = true)
    {
        if (m_tickImage == null) return;
        m_tickImage.Owner.SetActive(value);
        if (!value || !animate) return;
        // The tick starts from nothing and grows to its authored scale. Without animation its
        // scale is left alone.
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
        // Undoes whatever a fade left behind, even on a label that is about to be hidden.
        label.SetAlpha(1);
        label.Owner.SetActive(count != null);
        if (count != null) label.Value = count;
    }

    void SetCountStyles(TextStyle? center, TextStyle? corner)
    {
        // A null style leaves the label as it is, which also covers a label that was absent when
        // the styles were saved.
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
        // A null sprite keeps the previous picture, and the icon is still switched on below.
        if (sprite != null) m_iconImage.Sprite = sprite;
        m_iconImage.Owner.SetActive(true);
    }

    void OverrideIcon(Vector3 scale, Vector2 offset, Sprite? sprite)
    {
        if (m_iconImage == null) return;
        // Repeated overrides keep the first backup, so RestoreIcon returns to the look from before
        // all of them.
        m_ownIcon ??= (m_iconImage.Owner.LocalScale, m_iconImage.Rect.AnchoredPosition, m_iconImage.Sprite);
        PlaceIcon(scale, offset, sprite);
    }

    void RestoreIcon()
    {
        // The pattern doesn't match when nothing was saved, so restoring twice is harmless.
        if (m_ownIcon is var (scale, offset, sprite)) PlaceIcon(scale, offset, sprite);
        m_ownIcon = null;
    }

    void PlaceIcon(Vector3 scale, Vector2 offset, Sprite? sprite)
    {
        if (m_iconImage == null) return;
        m_iconImage.Owner.LocalScale = scale;
        m_iconImage.Rect.AnchoredPosition = offset;
        // A null sprite changes only the scale and the offset.
        if (sprite != null) m_iconImage.Sprite = sprite;
    }
}
