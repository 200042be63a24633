/*
 * Runs one showing from Show to OnClosed. OnOpen asks once whether the background can be selected
 * and keeps the answer in m_canSelectMeta, which then picks the image, the way of closing and
 * whether the menu's bars are sent out and back. RevealAsync fades the postcard in and only then
 * enables the button; the tap leads to CloseAsync, which fades or zooms, selects the background
 * and closes. Both check after each await that the showing they began with is still on, so that an
 * old one doesn't disturb the next. JourneyMetaLabels supplies the texts.
 */
using System.Numerics;
using Core.Events;
using Core.Texts;
using Core.UI;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.Journey;

/// <summary>
/// Presents a new background as a postcard. At Continue the postcard grows until it is the menu; one whose artwork isn't
/// downloaded shows its thumbnail and only fades.
/// </summary>
public sealed class JourneyMetaUnlockedScreen : Popup
{
    const string HudSource = "MetaUnlock";
    const float HeaderFadeDuration = 0.2f;

    [Authored] CanvasGroup m_canvasGroup = null!;
    [Authored] CanvasGroup m_canvasGroupAnimatedRoot = null!;
    [Authored] CanvasGroup m_canvasGroupHeader = null!;
    [Authored] CanvasGroup m_canvasGroupPostage = null!;
    [Authored] Text m_nameText = null!;
    [Authored] Text m_placeText = null!;
    [Authored] Text m_levelText = null!;
    [Authored] Button m_continueButton = null!;
    [Authored] float m_fadeInDuration = 0.25f;
    [Authored] float m_thumbPopDuration = 0.25f;
    [Authored] float m_fadeOutDuration = 0.3f;
    [Authored] JTEase m_popEase = JTEase.OutBack;
    [Authored] JTEase m_fadeEase = JTEase.OutQuad;
    [Authored] Vector3 m_thumbScale = Vector3.One;
    [Authored] SceneObject m_animatedThumbRoot = null!;
    [Authored] Image m_animatedThumbImage = null!;
    [Authored] Image m_animatedBigImage = null!;
    [Authored] float m_animatedThumbTargetScale = 5;
    [Authored] float m_animatedThumbDuration = 1;
    [Authored] EaseSelector m_animatedThumbEase = JTEase.InOutCubic;
    [Authored] float m_bigImageDefaultScale = 0.55f;
    [Authored] float m_bigImageTargetScale = 0.1375f;
    [Authored] float m_bigImageScaleDelay = 0.2f;
    [Authored] Vector2 m_bigImageDefaultPosition;
    [Authored] Vector2 m_bigImageTargetPosition;
    [Authored] EaseSelector m_bigImageEase = JTEase.InOutCubic;

    /// <summary>
    /// From the selection to the return of the menu's bars; the postcard fades into the real backdrop meanwhile.
    /// </summary>
    [Authored] float m_uiActivationDelay;

    string m_metaId = "";
    Action? m_onContinue;
    /// <summary>
    /// m_canSelectMeta also records that the bars were sent out; m_closing lets only the first tap
    /// of a showing through.
    /// </summary>
    bool m_canSelectMeta, m_closing;

    static MetaBackgroundService Backgrounds => MetaBackgroundService.Instance;

    /// <param name="onClosed">Called once, when the player taps Continue.</param>
    public void Show(string metaId, Action? onClosed)
    {
        // Must come before the new values are stored: closing an open showing runs OnClosed, which
        // clears m_onContinue.
        CloseAtOnce();
        (m_metaId, m_onContinue) = (metaId, onClosed);
        Open();
    }

    protected override void OnOpen()
    {
        m_closing = false;
        m_nameText.Value = JourneyMetaLabels.FormatChapterName(m_metaId);
        m_placeText.Value = JourneyMetaLabels.FormatPlaceName(m_metaId);
        m_levelText.Value =
            JourneyMetaLabels.TryGetUnlockLevel(m_metaId, out int level) ? JourneyMetaLabels.FormatLevel(level) : "";
        (m_canvasGroup.Alpha, m_canvasGroupAnimatedRoot.Alpha) = (0, 0);
        (m_canvasGroupHeader.Alpha, m_canvasGroupPostage.Alpha) = (1, 1);
        m_continueButton.Interactable = false;

        m_canSelectMeta = Backgrounds.CanSelect(m_metaId) == MetaSelectResult.Success;
        if (m_canSelectMeta)
            Service.EventManager.SendEvent(new UIAnimateOutRequestEvent { SourceId = HudSource, Edges = UIEdge.All });
        ShowPicture();
        RunGuarded(RevealAsync);
    }

    /// <summary>The menu's bars come back however the showing ends.</summary>
    protected override void OnClosed()
    {
        if (m_canSelectMeta)
            Service.EventManager.SendEvent(new UIAnimateInRequestEvent { SourceId = HudSource, Edges = UIEdge.All });
        (m_canSelectMeta, m_onContinue) = (false, null);
    }

    void ShowPicture()
    {
        var sprite = m_canSelectMeta ? Backgrounds.LoadBig(m_metaId) : Backgrounds.LoadThumb(m_metaId);
        m_animatedThumbImage.Sprite = m_animatedBigImage.Sprite = sprite;
        m_animatedThumbImage.Owner.SetActive(!m_canSelectMeta);
        m_animatedBigImage.Owner.SetActive(m_canSelectMeta);
        m_animatedBigImage.Owner.LocalScale = new Vector3(m_bigImageDefaultScale);
        m_animatedBigImage.Owner.LocalPosition = new Vector3(m_bigImageDefaultPosition, 0);
        m_animatedThumbRoot.LocalScale = Vector3.Zero;
        // Without a sprite the root stays hidden, and RevealAsync goes by that to skip the pop.
        m_animatedThumbRoot.SetActive(sprite != null);
    }

    async Promise RevealAsync()
    {
        int showing = Showing;
        _ = m_canvasGroupAnimatedRoot.JTAlpha(1, m_fadeInDuration, m_fadeEase);
        await m_canvasGroup.JTAlpha(1, m_fadeInDuration, m_fadeEase);
        if (IsStillShowing(showing) && m_animatedThumbRoot.ActiveSelf)
            await m_animatedThumbRoot.JTScale(m_thumbScale, m_thumbPopDuration, m_popEase);
        if (IsStillShowing(showing)) m_continueButton.Interactable = true;
    }

    [Callable]
    void OnContinueClicked()
    {
        if (m_closing) return;
        m_closing = true;
        RunGuarded(CloseAsync);
    }

    async Promise CloseAsync()
    {
        int showing = Showing;
        // Runs at the tap, before any animation, so the caller mustn't take it to mean that the
        // screen is gone.
        m_onContinue?.Invoke();
        // A postcard that is going to zoom has to stay visible, so only the other kind fades here.
        if (!m_canSelectMeta) _ = m_canvasGroupAnimatedRoot.JTAlpha(0, m_fadeOutDuration, m_fadeEase);
        await m_canvasGroup.JTAlpha(0, m_fadeOutDuration, m_fadeEase);
        if (IsStillShowing(showing) && m_canSelectMeta)
        {
            await ZoomIntoPlace();
            if (!IsStillShowing(showing)) return;
            // The real backdrop changes only now that the postcard has grown over it. A showing
            // that ends during the zoom selects nothing.
            Backgrounds.TrySelect(m_metaId);
            // The bars return in OnClosed, so this fade is also what holds them back; at 0 the
            // screen closes at once.
            if (m_uiActivationDelay > 0) await m_canvasGroupAnimatedRoot.JTAlpha(0, m_uiActivationDelay, m_fadeEase);
        }

        if (IsStillShowing(showing)) CloseAtOnce();
    }

    TweenHandle ZoomIntoPlace()
    {
        var picture = m_animatedBigImage.Owner;
        float rise = m_bigImageTargetPosition.Y - m_bigImageDefaultPosition.Y;
        // The picture shrinks while the root around it grows: with the default values its overall
        // scale goes from 0.55 * 1 to 0.1375 * 5 = 0.6875. Delay and shortened duration add up,
        // 0.2 + 0.8 = 1, so it ends together with the root.
        picture.JTScale(new Vector3(m_bigImageTargetScale), m_animatedThumbDuration - m_bigImageScaleDelay, m_bigImageEase)
            .SetDelay(m_bigImageScaleDelay);
        picture.JTLocalMoveBy(new Vector3(0, rise, 0), m_animatedThumbDuration, JTEase.OutCubic);
        m_canvasGroupHeader.JTAlpha(0, HeaderFadeDuration, JTEase.Linear);

        // It lies on a corner of the picture, which a wide window shows to the end.
        m_canvasGroupPostage.JTAlpha(0, m_animatedThumbDuration, m_fadeEase);

        // The backdrop grows to cover an unusually tall or wide window, and so must the postcard.
        var cover = Get<Rect>()!.Size / m_animatedBigImage.Rect.Size;
        // A window of 1080 x 2400 over a picture of 1080 x 1920 gives a cover of 1 and 1.25, so a
        // target of 5 becomes 6.25. A window smaller than the picture doesn't lower the target.
        float scale = m_animatedThumbTargetScale * MathF.Max(1, MathF.Max(cover.X, cover.Y));
        // Only this tween is returned for awaiting; the others run beside it.
        return m_animatedThumbRoot.JTScale(new Vector3(scale), m_animatedThumbDuration, m_animatedThumbEase);
    }
}

/// <summary>The texts on a background's postcard. Each is empty for a background that isn't known.</summary>
public static class JourneyMetaLabels
{
    public static string FormatLevel(int unlockLevel) => Loc.Get("_journeyLevel", ("level", unlockLevel));

    public static string FormatChapterName(string? metaId) => MetaBackgroundService.Instance.GetChapterName(metaId);

    public static string FormatPlaceName(string? metaId) =>
        MetaBackgroundService.Instance.Catalog.TryGet(metaId, out var entry) ? Loc.Get(entry.NameKey) : "";

    public static bool TryGetUnlockLevel(string? metaId, out int unlockLevel)
    {
        // Without the HasBackground check a null metaId would match a rung that has no background.
        // A background on several rungs gives the level of the first.
        var found = JourneyService.Instance.Milestones.FirstOrDefault(rung => rung.HasBackground && rung.MetaId == metaId);
        // 0 can also be a real level, so callers must go by the return value.
        unlockLevel = found?.UnlockLevel ?? 0;
        return found != null;
    }
}
