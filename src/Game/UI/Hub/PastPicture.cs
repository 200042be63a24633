using Core.LiveOps;
using Engine.Drawing;
using Engine.Loop;
using Engine.UI;

namespace Core.UI;

/// <summary>
/// Keeps what the window shows in view, and fades it away over whatever takes its place. So a screen can go, or the menu come back,
/// in one frame without a cut. Results open over it.
/// </summary>
public sealed class PastPicture : Component
{
    [Authored] RawImage m_image = null!;
    [Authored] float m_fadeSeconds = 0.2f;

    RenderTarget? m_picture;
    float m_fadedSeconds;
    int m_holds;

    /// <summary>To be called just before the change. Nothing behind the picture can be touched.</summary>
    public void Keep()
    {
        if (LoadingScreen.CoversAll || WindowPicture.TryCopy() is not { } picture) return;
        m_picture?.Dispose();
        m_picture = picture;
        m_image.Texture = picture.Texture;
        ShowWhole();
        Owner.SetActive(true);
    }

    /// <summary>Keeps it whole until the promise is done, as while something fades in over it.</summary>
    public async Promise HoldAsync(Promise covering)
    {
        m_holds++;
        try { await covering; }
        finally { m_holds--; }
    }

    public override void OnLateUpdate()
    {
        if (m_holds > 0)
        {
            ShowWhole();
            return;
        }

        m_fadedSeconds += Time.UnscaledDelta;
        float share = m_fadedSeconds / m_fadeSeconds;
        if (share < 1) m_image.SetAlpha(1 - share * share * share);
        else Owner.SetActive(false);
    }

    public override void OnDisable()
    {
        m_image.Texture = null;
        m_picture?.Dispose();
        m_picture = null;
    }

    void ShowWhole()
    {
        m_fadedSeconds = 0;
        m_image.SetAlpha(1);
    }
}

/// <summary>
/// Lets a screen that fills the window go as soon as it is closed, while its picture fades. What follows opens in the meantime, instead
/// of after a glimpse of the menu.
/// </summary>
public sealed class LeavesPicture : Component
{
    /// <summary>For a popup that shows the menu around it: otherwise that would light up for a moment before the next one.</summary>
    [Authored] bool m_onlyBeforeNextFlow;

    /// <summary>An offer that has just ended closes its screen while that is still opening, which must not go in the middle of it.</summary>
    bool m_hasOpened;

    public override void OnUpdate() => m_hasOpened = true;

    public override void OnDisable() => m_hasOpened = false;

    [Callable]
    void OnAnimationGroupOutStart()
    {
        if (!m_hasOpened || (m_onlyBeforeNextFlow && !MainSequenceService.Instance.HasDueFlow)) return;
        if (UIController.Instance != null) UIController.Instance.PastPicture.Keep();
        Owner.SetActive(false);
    }
}
