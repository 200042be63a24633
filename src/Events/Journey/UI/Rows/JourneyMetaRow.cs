/*
 * Shows a background's rung as a postcard and plays its unlocking. Bind sets the complete look
 * from the row data, and PlayUnlockAsync moves from the locked look to the selected one in steps.
 * Rows are pooled, so the animation remembers its rung's id and stops after a wait if the row
 * shows another, while Bind and OnDisable kill the fades. A tap only raises UseClicked; the
 * listener decides and rebinds the row.
 */
using Engine.Drawing;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.Journey;

/// <summary>The row of a rung that unlocks a background: its postcard, locked, ready for use, or in use.</summary>
public sealed class JourneyMetaRow : JourneyRow
{
    [Authored] Text m_nameText = null!;
    [Authored] Text m_placeText = null!;
    [Authored] Image m_thumbImage = null!;
    [Authored] Button m_useButton = null!;
    [Authored] CanvasGroup m_lockedTint = null!;
    [Authored] float m_tintFadeDuration = 0.35f;
    [Authored] float m_tintFadeDelay = 0.2f;
    [Authored] JTEase m_tintFadeEase = JTEase.OutQuad;
    [Authored] ParticleSystem m_tintRevealParticle = null!;
    [Authored] int m_revealParticleFrameDelay = 5;
    [Authored] CanvasGroup m_unlockedGroup = null!;
    [Authored] float m_unlockedFadeDuration = 0.3f;
    [Authored] float m_unlockedFadeDelay = 0.1f;
    [Authored] JTEase m_unlockedFadeEase = JTEase.OutQuad;
    [Authored] List<SceneObject> m_unlockedRoots = [];
    [Authored] List<SceneObject> m_lockedRoots = [];
    [Authored] List<SceneObject> m_selectedRoots = [];
    [Authored] List<SceneObject> m_nonSelectedRoots = [];

    /// <summary>
    /// Kept from the last Bind, so that a tap names the background now shown.
    /// </summary>
    string? m_metaId;
    TweenHandle m_tintTween, m_unlockedTween;

    /// <summary>The player asks for this background.</summary>
    public event Action<string>? UseClicked;

    public override void OnCreate() => m_useButton.Clicked.Add(OnUseClicked);

    public override void OnDisable() => KillFades();

    public override void Bind(in JourneyRowData data)
    {
        base.Bind(data);
        m_metaId = data.MetaId;
        LevelText.Value = JourneyMetaLabels.FormatLevel(data.UnlockLevel);
        m_nameText.Value = JourneyMetaLabels.FormatChapterName(m_metaId);
        m_placeText.Value = JourneyMetaLabels.FormatPlaceName(m_metaId);
        m_thumbImage.Sprite = MetaBackgroundService.Instance.LoadThumb(m_metaId);
        // Without a thumbnail the image is hidden, as an image with no sprite would draw a plain
        // block.
        m_thumbImage.Owner.SetActive(m_thumbImage.Sprite != null);

        // Must come before the alphas are set, or a fade left from an earlier unlock would go on
        // and overwrite them.
        KillFades();
        SetActive(m_unlockedRoots, data.Claimed);
        SetActive(m_lockedRoots, !data.Claimed);
        m_unlockedGroup.Alpha = data.Claimed ? 1 : 0;
        ShowSelected(data.Selected);
        // Only a claimed background that is not already in use can be chosen.
        m_useButton.Interactable = data.Claimed && !data.Selected;
        ShowTint(!data.Claimed);
        m_tintRevealParticle.Stop(withChildren: true, clear: true);
        m_tintRevealParticle.Owner.SetActive(false);
    }

    /// <summary>Breaks the lock, clears the tint, and shows the postcard as the one in use.</summary>
    public async Promise PlayUnlockAsync()
    {
        // The row may be bound to another rung during any wait below, so each continuation
        // compares this id first.
        string id = MilestoneId;
        KillFades();
        // Starts from the closed lock, whatever the row showed before.
        Lock.Show(isLocked: true);
        float particleLead = Lock.ScheduleParticle(0);
        if (particleLead > 0) await Promise.Wait(particleLead);
        if (!StillShows(id)) return;

        PlayRevealParticleDelayedAsync(id).Forget();
        m_tintTween = m_lockedTint.JTAlpha(0, m_tintFadeDuration, m_tintFadeEase).SetDelay(m_tintFadeDelay);
        // Waits for the slower of the two; with the default values the tint alone takes 0.2 + 0.35
        // = 0.55 s.
        await Promise.WhenAll(Lock.BreakAsync(), m_tintTween.ToPromise());
        if (!StillShows(id)) return;

        ShowTint(false);
        SetActive(m_unlockedRoots, true);
        ShowSelected(true);
        // The group is made transparent in the same step that switches its roots on, so nothing
        // flashes before the fade begins.
        m_unlockedGroup.Alpha = 0;
        m_unlockedTween = m_unlockedGroup.JTAlpha(1, m_unlockedFadeDuration, m_unlockedFadeEase).SetDelay(m_unlockedFadeDelay);
        await m_unlockedTween;
    }

    static void SetActive(List<SceneObject> objects, bool active)
    {
        foreach (var each in objects) each.SetActive(active);
    }

    async Promise PlayRevealParticleDelayedAsync(string id)
    {
        await Promise.WaitFrames(m_revealParticleFrameDelay);
        // The wait is not tied to the tweens, so killing them does not stop it; the id check keeps
        // the particle off a recycled row.
        if (StillShows(id)) m_tintRevealParticle.Owner.SetActive(true);
    }

    void ShowSelected(bool isSelected)
    {
        SetActive(m_selectedRoots, isSelected);
        SetActive(m_nonSelectedRoots, !isSelected);
    }

    void ShowTint(bool isLocked)
    {
        m_lockedTint.Alpha = isLocked ? 1 : 0;
        m_lockedTint.Owner.SetActive(isLocked);
    }

    void KillFades()
    {
        m_tintTween.Kill();
        m_unlockedTween.Kill();
    }

    void OnUseClicked()
    {
        if (string.IsNullOrEmpty(m_metaId)) return;
        PastLook.Keep(m_unlockedGroup.Owner);
        // The row does not mark itself as selected, since the choice can still be refused.
        Listeners.Notify(UseClicked, m_metaId);
    }
}
